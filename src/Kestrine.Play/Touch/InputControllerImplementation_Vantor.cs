namespace Kestrine.Play.Touch;

/// <summary>No touches at all.</summary>
public sealed class InputControllerImplementation_Vantor : InputControllerImplementation
{
    public InputControllerImplementation_Vantor() => Logger.InfoCh(Channel, "InputControllerImplementation_Vantor ctr");

    public override double GetSystemTime() => Time.Unscaled;
}
