"""What a game needs in its environment to play unseen and unheard, as others of our tools start it."""
import os

OFFSCREEN = dict(os.environ, SDL_VIDEODRIVER="offscreen", SDL_AUDIODRIVER="dummy", GLIBC_TUNABLES="glibc.malloc.hugetlb=1")
