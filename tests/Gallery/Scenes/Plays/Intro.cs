/*
 * Shows the song intro on a play fixture that holds a previous best score, and acts out two thumbs
 * in half-second steps. Build binds the services and loads the intro; Update turns time into a
 * step number and acts when that number changes. Setup and Enter wait for step 0, after the first
 * frame.
 */
namespace Gallery.Scenes.Plays;
using Kestrine.Game.Alone;
using Kestrine.Game.Social;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Play;

/// <summary>The intro of a song. One thumb comes down, then the other, and the song begins.</summary>
public sealed class Intro : GalleryScene
{
    RhythmGameIntroHUD intro = null!;
    /// <summary>
    /// The value -1 stands for the time before the first frame, so that step 0 counts as a change.
    /// </summary>
    int step = -1;

    public override float Duration => 4;

    public override void Build()
    {
        // These services are needed by the row for a friend's score, which stays empty here.
        PlayScreensFixture play = new(chart: 13, static container =>
        {
            AppContextFeatureFlags device = new(Config.GameConfigHandle);
            container.Bind<ProfileImageProvider>().FromInstance(new ProfileImageProvider(
                Config.GameConfig, Config.LiveOpsProfileIconConfig, device, new NoProfilePictures(),
                new(Config.GameConfig.Config, Config.GameConfig.FeatureFlags, device), null));
            container.Bind<SocialPlayers>().FromInstance(new SocialPlayers());
            container.Bind<UserGrades>().FromInstance(new UserGrades(new()));
            container.Bind<StarMilestonesSystem>().FromInstance(new StarMilestonesSystem());
            container.Bind<CallingCardSystem>().FromInstance(new CallingCardSystem());
        });
        play.AddStage();
        // The score to beat is set before the intro is added and set up.
        play.Setup.BeatmapTO = new() { HighestScore = new() { normalizedScore = 0.83, absoluteScore = 83_120 } };
        intro = play.Add<RhythmGameIntroHUD>("screens/play/rhythm_game_intro_hud");
        intro.OnLoaded();
    }

    public override void Update(float time)
    {
        // Step 3 comes at 1.5 s, step 5 at 2.5 s and step 6 at 3 s. A frame longer than half a
        // second could skip a step and its action.
        var now = Time.FrameCount < 1 ? -1 : (int)(time * 2);
        if (now == step) return;
        step = now;
        if (step == 0)
        {
            intro.Setup();
            (intro.LeftThumbLoop, intro.RightThumbLoop) = (true, true);
            // The song's animation is started from Enter's callback, not directly after the call.
            intro.Enter(() => intro.AnimateSongIntro(0));
        }
        if (step == 3) (intro.LeftThumbLoop, intro.LeftThumbDown) = (false, true);
        if (step == 5) (intro.RightThumbLoop, intro.RightThumbDown) = (false, true);
        if (step == 6) intro.Close();
    }
}
