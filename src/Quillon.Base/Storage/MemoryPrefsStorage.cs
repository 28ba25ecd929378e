/*
 * Holds prefs as boxed objects in one dictionary, which the typed setters fill and the getters
 * read through a shared type check.
 */
namespace Quillon.Base.Storage;

/// <summary>Keeps prefs in memory only. If a value has another type, the default is returned.</summary>
public sealed class MemoryPrefsStorage : IPrefsStorage
{
    public Dictionary<string, object> Storage { get; set; } = [];

    public void SetInt(string key, int value) => Storage[key] = value;
    public int GetInt(string key, int defaultValue) => Get(key, defaultValue);
    public void SetFloat(string key, float value) => Storage[key] = value;
    public float GetFloat(string key, float defaultValue) => Get(key, defaultValue);

    public void SetString(string key, string? value)
    {
        // Null removes the key, so HasKey then returns false and GetString returns the default.
        if (value == null)
            Storage.Remove(key);
        else
            Storage[key] = value;
    }

    public string GetString(string key, string defaultValue) => Get(key, defaultValue);
    public bool HasKey(string key) => Storage.ContainsKey(key);
    public void DeleteKey(string key) => Storage.Remove(key);
    public void Save() { }

    /// <summary>
    /// Nothing is converted: 5 stored by SetInt is a boxed int, so GetFloat returns its default.
    /// </summary>
    T Get<T>(string key, T defaultValue) => Storage.TryGetValue(key, out var value) && value is T typed ? typed : defaultValue;
}
