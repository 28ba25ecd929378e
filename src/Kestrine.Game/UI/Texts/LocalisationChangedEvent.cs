namespace Kestrine.Game.UI.Texts;

/// <summary>Sent when the language or its fonts have changed. If the fonts are null, labels keep their current fonts.</summary>
public readonly record struct LocalisationChangedEvent(LocalisedFonts? LocalisedFonts);
