namespace Kestrine.Model.RemoteConfiguration;

/// <summary>The tests that run beside the game's configuration. They refer to none of it, so they have a root of their own.</summary>
public sealed class RemoteConfigHandle() : ConfigHandle<RemoteConfig>(new());
