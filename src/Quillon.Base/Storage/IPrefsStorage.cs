namespace Quillon.Base.Storage;

/// <summary>Stores small typed values by key. If a key is missing, the default is returned.</summary>
public interface IPrefsStorage
{
    void SetInt(string key, int value);
    int GetInt(string key, int defaultValue);
    void SetFloat(string key, float value);
    float GetFloat(string key, float defaultValue);
    void SetString(string key, string? value);
    string GetString(string key, string defaultValue);
    bool HasKey(string key);
    void DeleteKey(string key);
    void Save();
}
