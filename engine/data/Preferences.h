#pragma once

#include <string>

// Small values that belong to the device, not to a saved game. A missing one reads as 0 or empty unless a default is
// given. Changes reach the disk with Flush and when the program ends.
namespace Preferences {

int GetInt(const std::string& key, int otherwise = 0);
float GetFloat(const std::string& key, float otherwise = 0);
std::string GetString(const std::string& key, const std::string& otherwise = "");
void SetInt(const std::string& key, int value);
void SetFloat(const std::string& key, float value);
void SetString(const std::string& key, const std::string& value);

bool Has(const std::string& key);
void Remove(const std::string& key);
void Flush();
void Forget();   // what was changed since the last Flush; the file is read again when next asked

}
