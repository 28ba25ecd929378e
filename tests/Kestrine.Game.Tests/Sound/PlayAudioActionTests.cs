/*
 * Drives a PlayAudioAction as an animation does, with PrepareState at the start of a run and
 * PerformAction for each progress value, and counts how often its sound begins the Game music. The
 * action finds its sound by id in the shared audio configuration, so the test puts its own event
 * there and Dispose restores the previous ones.
 */
using Kestrine.Game.Sound;
using Vantor.Sound;
using Vantor.Templates;

namespace Kestrine.Game.Tests.Sound;

public class PlayAudioActionTests : SoundTest
{
    AudioEvent[] shipped = [];

    /// <summary>The test plays the sound that starts the music, since the music's state can be checked afterwards.</summary>
    [Fact]
    public void The_sound_plays_once_each_time_its_step_runs()
    {
        shipped = Game.Configuration.Config.AudioConfig.AudioEvents;
        Game.Configuration.Config.AudioConfig.AudioEvents = [Trigger("GameplayFlowEnter").audioEvent!];
        Music.StartMusicSystem();
        var action = Template.Parse("action", $"""<Template id="action"><PlayAudioAction audioEventId="{SoundId.Of("GameplayFlowEnter")}"/></Template>""")
            .Instantiate().Get<PlayAudioAction>()!;
        var begun = 0;
        Music.ListenForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.Repeated, _ => begun++);

        for (var run = 1; run <= 2; run++)
        {
            action.PrepareState();
            // Progress takes the values 0, 0.25, 0.5 and 0.75, so four calls may start the sound
            // only once. PrepareState allows it again for the next run.
            for (float progress = 0; progress < 1; progress += 0.25f)
            {
                action.PerformAction(progress);
                Frames(2);
            }
            Assert.Equal(run, begun);
        }
        action.PrepareState();
        action.Mute = true;
        action.PerformAction(0);
        Frames(2);
        Assert.Equal(2, begun);
    }

    public override void Dispose()
    {
        Game.Configuration.Config.AudioConfig.AudioEvents = shipped;
        base.Dispose();
    }
}
