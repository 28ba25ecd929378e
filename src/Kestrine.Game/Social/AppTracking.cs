using Kestrine.Online.Bridge;

namespace Kestrine.Game.Social;

/// <summary>Whether the player allows apps to track them, on devices that ask.</summary>
public enum ATTTrackingType { NOT_DETERMINED = 0, RESTRICTED = 1, DENIED = 2, AUTHORIZED = 3, NOT_SUPPORTED = 4 }

/// <summary>Reads the device's setting for app tracking. Most devices have none.</summary>
public sealed class ATTStatus
{
    const string ClassName = "AppTracking";

    public ATTTrackingType Type => PlatformBridge.FindClass(ClassName) is { } device
        ? (ATTTrackingType)device.Call<int>("getStatus") : ATTTrackingType.NOT_SUPPORTED;

    public static void OpenApplicationSettings()
    {
        if (PlatformBridge.FindClass(ClassName) is { } device) device.Call("openApplicationSettings");
        else Logger.Log("Only iOS support implemented right now");
    }
}

/// <summary>Explains what Facebook can't do on a device that doesn't let apps track the player.</summary>
public sealed class AppTrackingPopups(ATTStatus status, GameConfig gameConfig, Signal<ShowPopupWithButtonsEvent> popup)
{
    public bool IsLimited => status.Type is ATTTrackingType.RESTRICTED or ATTTrackingType.DENIED;

    /// <param name="occasion">Prefix of the keys of the popup's texts.</param>
    /// <param name="goOn">Called when the player taps "Continue", or at once if no popup is needed.</param>
    /// <param name="alsoUndecided">Whether to show the popup even if the device hasn't asked the player yet.</param>
    public void Explain(string occasion, Action? goOn, bool alsoUndecided = false)
    {
        var reason = status.Type switch
        {
            ATTTrackingType.NOT_DETERMINED when alsoUndecided => "not-determined",
            ATTTrackingType.RESTRICTED => "restricted",
            ATTTrackingType.DENIED => "denied",
            _ => null,
        };
        if (reason is null)
        {
            goOn?.Invoke();
            return;
        }

        ShowPopupWithButtonsEvent explained = new()
        {
            PrefabAsset = gameConfig.UIConfig.Screens.FacebookATTPopupScreen,
            TitleLoc = TamberLang.GetTranslator($"{occasion}-att-{reason}-title"),
            DescriptionLoc = TamberLang.GetTranslator($"{occasion}-att-{reason}-text"),
            ActionAAfterClose = true,
        };

        var next = TamberLang.GetTranslator("button-continue");
        // The device's settings are only offered if the player has refused. Any other state can't be changed there.
        if (reason == "denied")
        {
            explained.ButtonALoc = TamberLang.GetTranslator("button-device-settings");
            explained.ActionA = ATTStatus.OpenApplicationSettings;
            explained.ButtonBLoc = next;
            explained.ActionB = goOn;
            explained.ActionBAfterClose = true;
        }
        else
        {
            explained.ButtonALoc = next;
            explained.ActionA = goOn;
        }

        popup.Dispatch(explained);
    }
}
