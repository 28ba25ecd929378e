namespace Quillon.Base.Storage;

/// <summary>Small typed values by key. An absent key answers the default.</summary>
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
