namespace Kestrine.Game.UI.Texts;

/// <summary>Another language, or other fonts. Without fonts, labels keep theirs.</summary>
public readonly record struct LocalisationChangedEvent(LocalisedFonts? LocalisedFonts);
