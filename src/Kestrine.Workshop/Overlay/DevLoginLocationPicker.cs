/*
 * Offers the device's own location and the authored countries in a drop-down, and stores the
 * choice in LoginLocationPrefs.
 */
using Kestrine.Game.Developer;

namespace Kestrine.Workshop.Overlay;

/// <summary>Selects the country from which the next session seems to log in.</summary>
public sealed class DevLoginLocationPicker : QAOverlayElement
{
    const string DeviceLocation = "IP Location";

    [Authored] string[] locationOptions = [];

    protected override void Setup(ToolList controls)
    {
        controls.Status("The next session begins in:");
        var dropDown = controls.DropDown([DeviceLocation, .. locationOptions]);
        var stored = Array.IndexOf(locationOptions, LoginLocationPrefs.BaseLocationOverride);
        // The device's location takes entry 0, so the option at index 2 is entry 3; the handler
        // below subtracts the 1 again. A stored country that isn't among the options selects
        // nothing.
        if (stored >= 0) dropDown.Choose(stored + 1);
        dropDown.Chosen += choice =>
        {
            LoginLocationPrefs.BaseLocationOverride = choice == 0 ? "" : locationOptions[choice - 1];
            cheats.Say("Begin a new session to be there.");
        };
    }
}
