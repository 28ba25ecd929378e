namespace Kestrine.Game.UI.Texts;

/// <summary>Sent when the language or its fonts have changed. If the fonts are null, labels keep theirs.</summary>
public readonly record struct LocalisationChangedEvent(LocalisedFonts? LocalisedFonts);
