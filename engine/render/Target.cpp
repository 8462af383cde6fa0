/*
 * Keeps a framebuffer to draw into, with its colour and, if asked for, depth and stencil. Make
 * must run before Bind and may be called again freely, since it does nothing while the size is the
 * same. It leaves its framebuffer bound.
 */
#include "engine/render/Target.h"

#include <epoxy/gl.h>

#include <string>

#include "engine/data/Log.h"

void Target::Make(int newWidth, int newHeight, Kind kind) {
    // The kind is not compared, so a Target has to keep to one. `color` names a renderbuffer with
    // samples and a texture without.
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    if (!frame) glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    uint32_t format = kind.fine ? GL_RGBA16F : GL_RGBA8;
    if (kind.samples > 0) {
        if (!color) glGenRenderbuffers(1, &color);
        glBindRenderbuffer(GL_RENDERBUFFER, color);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, kind.samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    } else {
        if (!color) glGenTextures(1, &color);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, color);
        glTexImage2D(GL_TEXTURE_2D, 0, static_cast<int>(format), width, height, 0, GL_RGBA, kind.fine ? GL_HALF_FLOAT : GL_UNSIGNED_BYTE, nullptr);
        for (uint32_t wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        // The default minifying filter needs mipmaps, and without them the texture would be
        // incomplete.
        for (uint32_t filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    }
    if (kind.masks) {
        if (!masks) glGenRenderbuffers(1, &masks);
        glBindRenderbuffer(GL_RENDERBUFFER, masks);
        // Zero samples give ordinary storage. The count must match that of the colour or the
        // framebuffer is incomplete.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, kind.samples, GL_DEPTH24_STENCIL8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, masks);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        // The size is already stored, so the next call with it returns early and does not log
        // again.
        Log::Error("The graphics card refuses a picture of " + std::to_string(width) + " x " + std::to_string(height));
    }
}

void Target::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, width, height);
}
