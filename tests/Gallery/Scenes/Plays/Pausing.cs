/*
 * Takes the HUD and its confirmation screen through a pause in numbered half-second steps. Build
 * loads both screens; step 0 sets up the HUD and connects its end event to the confirmation, which
 * the later tap on Quit relies on. Update does its work only when the step number changes.
 */
namespace Gallery.Scenes.Plays;

/// <summary>A play begins, is paused, asks whether to end the song, and continues. Then it celebrates a checkpoint.</summary>
public sealed class Pausing : GalleryScene
{
    PlayScreensFixture play = null!;
    RhythmGameHUD hud = null!;
    RhythmGamePauseConfirmationScreen confirmation = null!;
    int step = -1;

    public override float Duration => 4;

    public override void Build()
    {
        play = new();
        play.AddStage();
        hud = play.Add<RhythmGameHUD>("screens/play/rhythm_game_hud");
        confirmation = play.Add<RhythmGamePauseConfirmationScreen>("screens/play/rhythm_game_hud_confirmation_screen");
        confirmation.OnLoaded();
    }

    public override void Update(float time)
    {
        if (Time.FrameCount < 1 || (int)(time * 2 + 0.8f) == step) return;
        // The 0.8 shortens step 0 to 0.1 s. Step 3 then comes at 1.1 s, step 4 at 1.6 s, step 5 at
        // 2.1 s and step 7 at 3.1 s.
        step = (int)(time * 2 + 0.8f);
        if (step == 0)
        {
            hud.Setup();
            play.TellLoaded();
            hud.StartRoutine(hud.Reset(false));
            hud.Show();
            hud.ShowPauseButton = true;
            hud.EnableRestartButton = true;
            hud.HudState = RhythmGameHUD.StateType.Playing;
            hud.OnEndGame += cancelled =>
            {
                confirmation.Setup(RhythmGamePauseConfirmationScreen.ConfirmationType.End, null, cancelled);
                confirmation.Enter();
            };
        }
        if (step == 1) hud.HudState = RhythmGameHUD.StateType.Paused;
        // The button is found by its path below the HUD, so a renamed object in the layout breaks
        // this step.
        if (step == 3) hud.Object.Find("Paused/Panel/Buttons/Quit")!.Get<UIButton>()!.OnTapped();
        if (step == 4) confirmation.OnBackButton();
        if (step == 5) hud.HudState = RhythmGameHUD.StateType.Playing;
        if (step == 7) hud.ShowStarCollectedEvent(new(Display.Width / 2f, Display.Height * 0.3f, 0), 0);
    }
}
