namespace Quillon.Serialisation;

/// <summary>A configuration file can't be loaded.</summary>
public sealed class ConfigLoadException(string message, Exception? inner = null) : Exception(message, inner);
