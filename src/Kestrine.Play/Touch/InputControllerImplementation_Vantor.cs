namespace Kestrine.Play.Touch;

/// <summary>Delivers no touches: for a game that plays by itself. Its name is what the device setting says.</summary>
public sealed class InputControllerImplementation_Vantor : InputControllerImplementation
{
    public InputControllerImplementation_Vantor() => Logger.InfoCh(Channel, "InputControllerImplementation_Vantor ctr");
}
