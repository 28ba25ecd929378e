namespace Kestrine.Play.Notes.Visuals;

// Base classes for visuals, one for each kind of note.

public class TapInteractionVisual : InteractionVisual;
public class HoldInteractionVisual : InteractionVisual;
public abstract class FlickInteractionVisual : InteractionVisual;
public abstract class HoldFlickInteractionVisual : InteractionVisual;
public class SwitchHoldInteractionVisual : InteractionVisual;
public class SwitchHoldFlickInteractionVisual : InteractionVisual;
