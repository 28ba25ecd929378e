namespace Kestrine.Model.RemoteConfiguration;

/// <summary>The handle of the A/B tests. They refer to nothing in the game's configuration, so they have their own root.</summary>
public sealed class RemoteConfigHandle() : ConfigHandle<RemoteConfig>(new());
