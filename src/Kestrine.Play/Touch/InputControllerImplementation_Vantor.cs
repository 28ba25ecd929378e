namespace Kestrine.Play.Touch;

/// <summary>A source without touches, for a game that plays automatically. The device setting calls this source Vantor.</summary>
public sealed class InputControllerImplementation_Vantor : InputControllerImplementation
{
    public InputControllerImplementation_Vantor() => Logger.InfoCh(Channel, "InputControllerImplementation_Vantor ctr");
}
