namespace Kestrine.Play.Notes.Visuals;

// A visual's base says which kind of note it shows.

public class TapInteractionVisual : InteractionVisual;
public class HoldInteractionVisual : InteractionVisual;
public abstract class FlickInteractionVisual : InteractionVisual;
public abstract class HoldFlickInteractionVisual : InteractionVisual;
public class SwitchHoldInteractionVisual : InteractionVisual;
public class SwitchHoldFlickInteractionVisual : InteractionVisual;
