/*
 * Plays through a manual calibration. Build begins a session, waits for the home screen, opens the
 * calibration screen and presses Start. Update then does two things side by side: after second 5
 * it presses Down until the value is at -60 ms, and it taps once for a beat as the delayed player
 * hears it.
 */
using Kestrine.Game.Start;
using Kestrine.Screens.Calibration;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>
/// Calibration by a player who hears everything 60 ms late: they tap along, and move the line to where their taps appear.
/// </summary>
public class Calibrating : GalleryScene
{
    const float Latency = 0.06f;

    BeatmapPlayer beatmapPlayer = null!;
    ManualCalibrationNumericScreen dialog = null!;
    int tappedBeat;
    float nextPress = 5;

    public override float Duration => 8.6f;
    protected virtual bool ShowsDebugElements => false;

    public override void Build()
    {
        GameStart.Begin().Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        beatmapPlayer = SessionContext.Current!.Container.Resolve<BeatmapPlayer>()!;
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home] && home.State == ScreenState.Active);
        AppContext.Instance.Container.Resolve<ScreenManager>()!.RequestScreen<ManualCalibrationNumericScreen>(
            loaded => (dialog = loaded!).Enter());
        // The callback above sets the field, and Press and Update use it, so the scene waits for
        // it here.
        Await(() => dialog != null);
        if (ShowsDebugElements) At(0.8f, () => Press("Corner"));
        At(1, () => Press("Start"));
    }

    public override void Update(float time)
    {
        if (!dialog.IsActive()) return;
        base.Update(time);
        if (time > nextPress && dialog.GetCurrentControls().GetCurrentCalibrationValueMS() > -Latency * 1000)
        {
            nextPress += 0.1f;
            Press("Down");
        }
        // The delay in beats is 0.06 * 100 / 60 = 0.1, so beat 4 is tapped when the player's index
        // reaches 4.1.
        var heard = beatmapPlayer.BeatIndexFloat - Latency * 100 / 60;
        if (!beatmapPlayer.Playing || heard < tappedBeat) return;
        // The next beat to tap. At 4.02 this becomes 5, which prevents a second tap for beat 4.
        tappedBeat = (int)heard + 1;
        var place = dialog.GetInChildren<ManualCalibrationNumericTapArea>()!.Rect.ScreenArea.Min + new Vector2(30, 30);
        Input.Inject(0, TouchPhase.Began, place);
        Input.Inject(0, TouchPhase.Ended, place);
    }

    void Press(string name)
    {
        foreach (var button in dialog.GetAllInChildren<UIButton>(true))
            if (button.Object.Name == name) button.OnTapped();
    }
}

/// <summary>The calibration screen with the elements that only developers see.</summary>
public sealed class CalibratingDebug : Calibrating
{
    protected override bool ShowsDebugElements => true;
}
