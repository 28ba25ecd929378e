namespace Kestrine.Play.Touch;

/// <summary>The names by which the device setting chooses where touches come from.</summary>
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

    /// <summary>The device's own touches, unless another way is named exactly.</summary>
    public static InputControllerImplementationType GetInputImplementationOverride(string overrideName)
    {
        foreach (var type in Enum.GetValues<InputControllerImplementationType>())
            if (type.ToString() == overrideName) return type;
        return InputControllerImplementationType.NativeTouch;
    }
}
