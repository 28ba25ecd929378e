namespace Quillon.Serialisation;

/// <summary>Thrown if a configuration file can't be loaded.</summary>
public sealed class ConfigLoadException(string message, Exception? inner = null) : Exception(message, inner);
