/*
 * Drives the HUD from a streak computed out of the scene's time. Update returns early while the
 * count is unchanged; otherwise it raises the score, changes the milestone colours where needed
 * and shows the new count. Change keeps the current milestone, from which the next colour change
 * starts.
 */
namespace Gallery.Scenes.Plays;

/// <summary>The HUD of a play. The streak grows past a checkpoint, and then breaks.</summary>
public sealed class Hud : GalleryScene
{
    PlayScreensFixture play = null!;
    RhythmGameHUD hud = null!;
    int streak, milestone = -1;

    public override float Duration => 5;

    public override void Build()
    {
        play = new();
        play.AddStage();
        hud = play.Add<RhythmGameHUD>("screens/play/rhythm_game_hud");
    }

    public override void Update(float time)
    {
        if (streak == 0)
        {
            if (Time.FrameCount < 1) return;
            hud.Setup();
            play.TellLoaded();
            Change(StreakMilestoneChangeType.Init, -1);
            hud.Show();
            hud.ShowPauseButton = true;
            streak = 1;
        }
        // The count grows by nine per second: 10 is reached at 1 s, 18 at about 1.9 s and 25 at
        // about 2.7 s. From 4 s on it is 0.
        var now = time < 4 ? 1 + (int)(time * 9) : 0;
        if (now == streak || now == 0 && milestone == -1) return;
        streak = now;
        var scoring = play.Get<GameScoring>();
        scoring.AddStageScore(1370);
        hud.MarkScoreDirtyForNextFrame();
        if (now == 0) Change(StreakMilestoneChangeType.Reset, -1);
        else if (now is 10 or 25) Change(StreakMilestoneChangeType.LevelUp, milestone + 1);
        if (now == 18) hud.ShowStarCollectedEvent(new(play.Get<RhythmGameAsset>().InteractionCamera.PixelRect.Center, 0), 0);
        hud.SetStreakCount(streak);
    }

    void Change(StreakMilestoneChangeType type, int to)
    {
        var colours = play.Get<GameSongStreakColorData>();
        var data = colours.GetStreakColorData(to);
        hud.SetStreakMilestone(
            type, colours.GetStreakColorData(milestone), data, colours.GetStreakColorData(to + 1), colours.GetStreakColorData(to + 1));
        play.Get<GameStreakColorController>().SetStreakColor(data, instant: type == StreakMilestoneChangeType.Init);
        // This comes last because the call above still needs the old milestone. At a count of 10
        // it goes from -1 to 0.
        milestone = to;
    }
}
