using System.Globalization;
using Quillon.UI.Controls;

namespace Kestrine.Workshop.ChartLink;

/// <summary>An overlay with tools and facts for the play of a chart that is being made.</summary>
public sealed class BeatmapDebug : UIScreen
{
    [Inject] readonly BeatmapDebugModel model = null!;

    [Authored] ToolList list = null!;

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override void OnStarted()
    {
        list.Status($"{model.Id} {model.Description}");
        var facts = list.Row();
        facts.Status(model.IsDefaultBank ? "<color=#FF6B5E>Using Silence</color>" : "<color=#6CF5C2>Track Integrated</color>");
        TamberText bpm = facts.Status(), calibration = facts.Status();
        var jumps = list.Row();
        jumps.Button("|<", model.SkipToPreviousCheckpoint);
        jumps.Button("-5 s", model.Rewind);
        jumps.Button("+5 s", model.FastForward);
        jumps.Button(">|", model.SkipToNextCheckpoint);
        var settings = list.Row();
        var flawless = settings.Button("", model.SwitchFlawless);
        foreach (var step in (float[])[-0.01f, 0.01f])
        {
            var button = settings.Button(step.ToString("+0.##;-0.##", CultureInfo.InvariantCulture), static () => { });
            var held = button.Object.Add<BasicHoldButton>();
            held.ButtonPress = () => model.ChangeCalibration(step);
            held.ButtonHold = () => model.ChangeCalibration(10 * step);
        }

        model.BeatsPerMinuteChanged = tempo => bpm.SetLocalisedText(FormattableString.Invariant($"BPM: {tempo}"));
        model.CalibrationChanged = seconds => calibration.SetLocalisedText(
            MathF.Round(seconds, 2).ToString(CultureInfo.InvariantCulture) + " s");
        model.AllFlawlessChanged = isOn => flawless.SetText(isOn ? "Flawless On" : "Flawless off");
        model.ViewEnabled();
    }
}

/// <summary>
/// Shows the overlay while notes are played, but not above the offer to go on after a fail, and never when the play is filmed.
/// </summary>
public sealed class BeatmapDebugOpener(ScreenManager screenManager, UIContainer uiContainer, DeviceSettings deviceSettings)
    : EventBusCommand<GameControllerStateChangedEvent>
{
    protected override void Execute(GameControllerStateChangedEvent change)
    {
        if (change.NewState is GameControllerState.WaitingForStart or GameControllerState.Playing
            && !deviceSettings.Developer.DebugSettings_BeatmapDeviceRecord.Value)
            screenManager.RequestScreen<BeatmapDebug>(static overlay =>
            {
                if (overlay && overlay.CanEnter()) overlay.Enter();
            }, lockInput: false);
        if (change.NewState is GameControllerState.Results or GameControllerState.Failed
            && uiContainer.GetScreen<BeatmapDebug>() is { } shown && shown.CanClose()) shown.Close();
    }
}
