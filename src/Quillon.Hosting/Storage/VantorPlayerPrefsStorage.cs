/*
 * Passes each call straight to the engine's static Prefs, so that code written against
 * IPrefsStorage can use them; EnvironmentPrefs takes it as its default. It holds no state, so all
 * instances work on the same values.
 */
namespace Quillon.Hosting.Storage;

/// <summary>Stores values in the engine's prefs, which are saved on disk.</summary>
public sealed class VantorPlayerPrefsStorage : IPrefsStorage
{
    public void SetInt(string key, int value) => Prefs.SetInt(key, value);
    public int GetInt(string key, int defaultValue) => Prefs.GetInt(key, defaultValue);
    public void SetFloat(string key, float value) => Prefs.SetFloat(key, value);
    public float GetFloat(string key, float defaultValue) => Prefs.GetFloat(key, defaultValue);
    public void SetString(string key, string? value) => Prefs.SetString(key, value);
    public string GetString(string key, string defaultValue) => Prefs.GetString(key, defaultValue);
    public bool HasKey(string key) => Prefs.Has(key);
    public void DeleteKey(string key) => Prefs.Delete(key);
    public void Save() => Prefs.Save();
}
