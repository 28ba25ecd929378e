namespace Kestrine.Game.UI.Screens;

public enum ScreenLayer { Dialog, Top, HUD, Bottom, Debug }

/// <summary>Whether a screen is loaded with its context or when it is first asked for.</summary>
public enum ScreenCreationType { CreateWithContext, CreateOnDemand }

/// <summary>How long a loaded screen lives. One that never persists is gone once it has closed.</summary>
public enum ScreenPersistenceType { DestroyWhenContextDisabled, DestroyWhenContextDestroyed, NeverPersist }

/// <summary>What there is to know about a screen before it exists.</summary>
/// <param name="VantorFactory">That of the context which declares the screen; it builds it.</param>
/// <param name="Type">The screen's own class, by which it is asked for.</param>
/// <param name="Asset">Its template; null when that lies in the scene.</param>
/// <param name="LayerIndex">Higher draws above lower on the same layer.</param>
public sealed record ScreenDefinition(
    VantorFactory VantorFactory, Type Type, VantorAsset? Asset, ScreenLayer Layer, int LayerIndex,
    ScreenCreationType CreationType, ScreenPersistenceType PersistenceType);
