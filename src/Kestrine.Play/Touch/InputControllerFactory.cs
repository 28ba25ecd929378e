namespace Kestrine.Play.Touch;

/// <summary>The sources of touches. The device setting selects one of them by its name here.</summary>
public enum InputControllerImplementationType { Vantor, NativeTouch, VantorUI, NativeIOS }

public sealed class InputControllerFactory(
    VantorFactory vantorFactory, DeviceSettings deviceSettings) : IFactory<iInputControllerImplementation>
{
    public iInputControllerImplementation Create() =>
        GetInputImplementationOverride(deviceSettings.Developer.OverrideInputImplementationName.Value) switch
    {
        InputControllerImplementationType.Vantor => vantorFactory.Instantiate<InputControllerImplementation_Vantor>(),
        InputControllerImplementationType.VantorUI => vantorFactory.Instantiate<InputControllerImplementation_VantorUI>(),
        InputControllerImplementationType.NativeIOS => vantorFactory.Instantiate<InputControllerImplementation_NativeIOS>(),
        _ => vantorFactory.Instantiate<InputControllerImplementation_NativeTouch>(),
    };

    /// <summary>
    /// Returns the touch source with exactly this name. If there is none, returns the default, which uses the device's own touches.
    /// </summary>
    public static InputControllerImplementationType GetInputImplementationOverride(string overrideName)
    {
        foreach (var type in Enum.GetValues<InputControllerImplementationType>())
            if (type.ToString() == overrideName) return type;
        return InputControllerImplementationType.NativeTouch;
    }
}
