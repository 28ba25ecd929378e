/*
 * Puts the environment's name into each key and hands the call to the inner storage, so one key
 * has a separate value per environment. The name itself is stored there under a key without that
 * prefix, since it must be readable before the environment is known. Switching environments moves
 * no values.
 */
namespace Quillon.Base.Storage;

/// <summary>Keeps the values of different server environments apart: each key contains the environment's name.</summary>
public sealed class EnvironmentPrefsStorage : IPrefsStorage
{
    const string EnvKey = "EnvironmentPrefs.environment";
    const string DefaultEnvironment = "Dev";

    readonly IPrefsStorage innerStorage;
    string? environment;

    public EnvironmentPrefsStorage(string? environment, IPrefsStorage innerStorage)
    {
        this.innerStorage = innerStorage;
        // Uses the setter, so a given name is stored at once. The inner storage must be assigned
        // before this.
        Environment = environment;
    }

    /// <summary>The name of the current environment. If it is set to null, the stored name is read again.</summary>
    [System.Diagnostics.CodeAnalysis.AllowNull]
    public string Environment
    {
        // The default is cached but not written.
        get => environment ??= innerStorage.GetString(EnvKey, DefaultEnvironment);
        set
        {
            environment = value;
            // Null clears only the cached name and leaves the stored one.
            if (value != null)
                innerStorage.SetString(EnvKey, value);
        }
    }

    public void SetInt(string key, int value) => innerStorage.SetInt(GetEnvironmentKey(key), value);
    public int GetInt(string key, int defaultValue) => innerStorage.GetInt(GetEnvironmentKey(key), defaultValue);
    public void SetFloat(string key, float value) => innerStorage.SetFloat(GetEnvironmentKey(key), value);
    public float GetFloat(string key, float defaultValue) => innerStorage.GetFloat(GetEnvironmentKey(key), defaultValue);
    public void SetString(string key, string? value) => innerStorage.SetString(GetEnvironmentKey(key), value);
    public string GetString(string key, string defaultValue) => innerStorage.GetString(GetEnvironmentKey(key), defaultValue);
    public bool HasKey(string key) => innerStorage.HasKey(GetEnvironmentKey(key));
    public void DeleteKey(string key) => innerStorage.DeleteKey(GetEnvironmentKey(key));
    public void Save() => innerStorage.Save();

    /// <summary>
    /// In environment Dev, the key "volume" becomes "env.Dev.volume".
    /// </summary>
    string GetEnvironmentKey(string key) => $"env.{Environment}.{key}";
}
