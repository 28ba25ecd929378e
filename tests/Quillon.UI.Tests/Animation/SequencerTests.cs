/*
 * Tests sequencers, which lay out steps on a time line and play them as one sequence. Make builds
 * a sequencer from the steps that Step returns, each of which moves the shared target along the x
 * axis and so shows how far the sequence has come; finished runs are noted in heard. The tests
 * then play, pause, skip or trigger the sequencer and let frames of about 1/60 s pass. The action,
 * step and sequencer classes declared first are also used by templates, where the action is
 * written as TestMove.
 */
using System.Numerics;
using Quillon.UI.Animation;
using Quillon.UI.Animation.Actions;
using Vantor;
using Vantor.Animation;
using Vantor.Templates;

namespace Quillon.UI.Tests.Animation;

/// <summary>Moves the target to <see cref="To"/> on the x axis.</summary>
public sealed class UIAnimTestMoveAction : UIAnimAction
{
    [Authored] public float To;
    [Authored] public EaseSettings Ease = new(Vantor.Animation.Ease.Linear);
    /// <summary>
    /// The position of the target when the action was cached. Both the reset and the preparation
    /// return to it.
    /// </summary>
    Vector3 original;

    public override void Cache(ObjectActionMap resetMap)
    {
        if (Step.Target == null) return;
        original = Step.TargetTransform.LocalPosition;
        // If an earlier step already moves this target, its reset is the one that counts. Without
        // the check, the map would be offered a later start value for the same property.
        if (!resetMap.HasTag(Step.Target, LocalPositionTag, Step.StartTime))
            resetMap.SetTagAction(Step.Target, LocalPositionTag, Step.StartTime, () => Step.TargetTransform.LocalPosition = original);
    }

    public override void Prepare(ObjectActionMap preparationMap)
    {
        // This follows the same rule as Cache: the earliest step that moves the target decides
        // where it stands before the sequence plays.
        if (Step.Target != null && !preparationMap.HasTag(Step.Target, LocalPositionTag, Step.StartTime))
            preparationMap.SetTagAction(
                Step.Target, LocalPositionTag, Step.StartTime, () => Step.TargetTransform.LocalPosition = original);
    }

    public override void Perform(float time, TweenSequence sequence)
    {
        // The tween is put at the given time instead of the end of the sequence, so steps can
        // overlap. It moves y and z to 0 as well.
        if (Step.Target != null)
            sequence.Insert(time, SetStepSettings(Step.TargetTransform.DOLocalMove(new(To, 0, 0), Step.Duration), Ease));
    }
}

public sealed class TestStep : AnimSequencerStep
{
    protected override bool UseSerializedReferenceFields() => true;
    public void Add(UIAnimAction action) => actions.Add(action);
}

public sealed class TestSequencer : AnimSequencer<TestStep>
{
    /// <summary>
    /// Makes OnValidate callable from outside. Make calls it last, once the steps and settings are
    /// complete, and tests can then read start times and durations before anything is created.
    /// </summary>
    public void Place() => OnValidate();
}

public sealed class SequencerTests : EngineTest
{
    readonly SceneObject target = new("Target");
    readonly List<string> heard = [];

    /// <summary>
    /// The settings are made while the component is being added, so an activation chosen by prepare
    /// already counts when the sequencer is enabled. Because prepare runs after the defaults, it
    /// can replace them, including Never.
    /// </summary>
    TestSequencer Make(Action<TestSequencer>? prepare = null, params TestStep[] steps) =>
        new SceneObject("Sequencer").Add<TestSequencer>(s =>
    {
        s.Settings.Activation = ActivationTriggers.Never;
        s.Steps.AddRange(steps);
        s.Settings.OnSequenceComplete.Add(() => heard.Add("complete"));
        prepare?.Invoke(s);
        s.Place();
    });

    TestStep Step(float duration, FlowTypes flow = FlowTypes.Append, float delay = 0, int loops = 1, float to = 10)
    {
        var step = new TestStep
        {
            Duration = duration, Flow = flow, Delay = delay, Target = target,
            LoopSettings = new() { Enabled = loops != 1, LoopCount = loops },
        };
        step.Add(new UIAnimTestMoveAction { To = to });
        return step;
    }

    [Fact]
    public void The_start_time_of_a_step_depends_on_whether_it_is_appended_or_joined_or_independent()
    {
        var s = Make(
            null, Step(1), Step(2, FlowTypes.Join), Step(1), Step(0.5f, FlowTypes.Independent, 0.25f), Step(1, FlowTypes.Append, 0.5f, 3));
        // The second step joins the first at 0, and the third waits for the longer of the two,
        // which ends at 2. The independent step stays at 0 and delays nothing, so the last one
        // starts at 2 + 1 = 3.
        Assert.Equal([0, 0, 2, 0, 3], s.Steps.Select(x => x.Time));
        // The delay counts once and the duration once per loop: 0.5 + 3 * 1 = 3.5. The whole
        // sequence therefore lasts 3 + 3.5 = 6.5.
        Assert.Equal(3.5f, s.Steps[4].TotalDuration);
        Assert.Equal(6.5f, s.Duration);
        Assert.Equal(0.25f, s.Steps[3].StartTime);
        s.Create(false);
        // Creating the sequence adds 0.001 s to its length.
        Assert.Equal(6.501f, s.Duration, 4);
    }

    [Theory]
    [InlineData(true, -1, 10.51f)]
    [InlineData(true, 3, 3.503f)]
    [InlineData(true, 1, 1.501f)]
    [InlineData(false, 3, 1.501f)]
    public void The_duration_includes_loops_and_the_delay(bool enabled, int loops, float expected)
    {
        var s = Make(
            x => (x.Settings.LoopSettings.Enabled, x.Settings.LoopSettings.LoopCount, x.Settings.Delay) = (enabled, loops, 0.5f), Step(1));
        s.Create(false);
        Assert.Equal(expected, s.Duration, 4);
        Assert.Equal(1.501f, s.DurationOneLoop, 4);
    }

    [Fact]
    public void A_sequencer_can_play_forwards_to_its_end_and_then_backwards()
    {
        var s = Make(null, Step(0.5f));
        s.PlayFromStart();
        Frames(16);
        // Sixteen frames are about 0.27 s, a little over half of the step, so x is near 5.3.
        Assert.InRange(target.LocalPosition.X, 4, 6);
        Frames(20);
        Assert.Equal(10, target.LocalPosition.X);
        Assert.Equal(s.Duration, s.Time);
        Assert.False(s.IsPlaying);
        Assert.Equal(["complete"], heard);
        s.PlayBackwards();
        Assert.True(s.IsPlayingBackwards);
        Frames(40);
        Assert.Equal((0, 0), (target.LocalPosition.X, s.Time));
    }

    [Fact]
    public void A_restarted_sequence_completes_its_unfinished_run_without_being_hidden()
    {
        var s = Make(x => x.Settings.DisableOnComplete = true, Step(0.5f));
        s.PlayFromStart();
        Frames(5);
        s.PlayFromStart();
        // The second call ends the first run, which is reported as complete. DisableOnComplete
        // must not act on it, or the new run would be hidden at once.
        Assert.Equal(["complete"], heard);
        Assert.True(s.Object.Active && s.IsPlaying);
        Frames(40);
        Assert.Equal(["complete", "complete"], heard);
        Assert.False(s.Object.Active);
        s.PlayFromStart();
        Assert.True(s.Object.Active && s.IsPlaying);
    }

    [Fact]
    public void PlayFromStart_shows_a_hidden_sequencer_and_plays_it_only_once()
    {
        var s = Make(x => x.Settings.Activation = ActivationTriggers.OnEnable, Step(0.5f));
        s.Object.Active = false;
        heard.Clear();
        // Showing the object also triggers the activation by OnEnable. If that started a second
        // run, the first would be completed early and "complete" would be heard twice.
        s.PlayFromStart();
        Frames(40);
        Assert.Equal(["complete"], heard);
    }

    [Fact]
    public void Skip_needs_a_playing_sequencer_and_Clean_restores_the_target()
    {
        var s = Make(null, Step(0.5f));
        // None of these three calls may create the sequence, since nothing is playing yet.
        s.Skip();
        s.SetPosition(1);
        s.Rewind(true);
        Assert.False(s.IsCreated);
        s.PlayFromStart();
        Frames(3);
        s.Pause();
        // A paused sequencer does not count as playing, so this skip has no effect and completes
        // nothing.
        s.Skip();
        Assert.Empty(heard);
        s.PlayForward();
        s.Skip();
        Assert.True(s.IsSkipped);
        Assert.Equal(10, target.LocalPosition.X);
        // Runs the reset that the action registered in Cache, which puts the target back at 0, and
        // discards the sequence.
        s.Clean();
        Assert.Equal(0, target.LocalPosition.X);
        Assert.False(s.IsCached || s.IsCreated);
    }

    [Fact]
    public void A_skip_can_wait_for_the_end_of_the_loop()
    {
        var s = Make(x => (x.Settings.LoopSettings.Enabled, x.Settings.LoopSettings.LoopCount) = (true, 3), Step(0.5f));
        s.PlayFromStart();
        Frames(5);
        s.Skip(true);
        // The requested skip waits for the sequence and not for the clock: 40 frames would be
        // enough to finish the loop, but none of them count during the pause.
        s.Pause();
        Frames(40);
        Assert.False(s.IsSkipped);
        s.PlayForward();
        // With the 5 frames before the pause, 25 have been played, about 0.42 s of the 0.501 s
        // loop. Ten more go past its end, and the two remaining loops are left out.
        Frames(20);
        Assert.False(s.IsSkipped);
        Frames(10);
        Assert.True(s.IsSkipped && !s.IsPlaying);
        Assert.Equal(["complete"], heard);
    }

    [Fact]
    public void A_sequencer_waits_for_the_layout_before_it_starts_by_itself()
    {
        var s = Make(x => (x.Settings.Activation, x.Settings.LayoutGroupFrameDelay) = (ActivationTriggers.OnEnable, 1), Step(0.5f));
        Frames();
        // The delay of one frame has to pass first, so playing begins in the second frame.
        Assert.False(s.IsPlaying);
        Frames();
        Assert.True(s.IsPlaying);
    }

    [Fact]
    public void A_sequence_that_already_plays_is_not_built_again_when_its_object_starts()
    {
        var s = Make(x =>
        {
            (x.Settings.Activation, x.Settings.Creation) = (ActivationTriggers.OnEnable, CreationTriggers.OnStart);
            x.Settings.LayoutGroupFrameDelay = 1;
        }, Step(0.5f));
        // The run lasts 0.5 s, about 30 frames, so after 10 it can only have stopped if the start
        // of the object replaced the sequence.
        Frames(10);
        Assert.True(s.IsPlaying);
    }

    [Fact]
    public void A_routine_can_wait_for_the_end_of_a_sequence()
    {
        var s = Make(null, Step(0.25f));
        // The 2 makes the sequence play faster: 0.25 s would take about 15 frames, but the routine
        // ends between the 5th and the 10th.
        var routine = Routine.Start(s.PlayCoroutine(SequenceEventActions.PlayFromStart, 2));
        Frames(5);
        Assert.False(routine.IsDone);
        Frames(5);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void Sequencers_with_the_same_tag_start_one_after_another_even_if_game_time_is_stopped()
    {
        var all = Enumerable.Range(0, 3).Select(_ => Make(x => x.Settings.EventTag = "intro", Step(1))).ToArray();
        Time.Scale = 0;
        // The 0.9 s are shared among three sequencers, which start at about 0, 0.3 and 0.6 s. The
        // checks follow after 2, 20 and 38 frames, or 0.03, 0.33 and 0.63 s, and each step lasts 1
        // s, so those already started are still playing.
        AnimSequencer.TriggerEventOverDuration("intro", 0.9f, SequenceEventActions.PlayFromStart);
        Assert.DoesNotContain(all, s => s.IsPlaying);
        Frames(2);
        Assert.Equal([true, false, false], all.Select(s => s.IsPlaying));
        Frames(18);
        Assert.Equal([true, true, false], all.Select(s => s.IsPlaying));
        Frames(18);
        Assert.All(all, s => Assert.True(s.IsPlaying));
        Time.Scale = 1;
    }

    [Fact]
    public void An_event_subscription_ends_when_the_object_that_owns_it_is_destroyed()
    {
        var owner = new SceneObject("Owner");
        AnimSequencer.Subscribe("ping", d => heard.Add("at " + d.Time)).Register(owner);
        AnimSequencer.Subscribe("", _ => { }).Unsubscribe();
        AnimSequencer.TriggerEvent("ping", new AnimSequencer.EventData(null, null, 3));
        // Destroys the owner at once, without waiting for a frame, so the second event already
        // finds no subscriber.
        owner.DestroyNow();
        AnimSequencer.TriggerEvent("ping", new AnimSequencer.EventData(null, null, 4));
        Assert.Equal(["at 3"], heard);
    }

    [Fact]
    public void The_earliest_step_that_changes_a_property_sets_its_start_value()
    {
        var map = new ObjectActionMap();
        var heard = new List<string>();
        map.SetTagAction(this, "Alpha", 0.5f, () => heard.Add("late"));
        map.SetTagAction(this, "Color", 1, () => heard.Add("color"));
        // An action at exactly the same time does not count as earlier; HasTag looks only for
        // times before the given one.
        Assert.False(map.HasTag(this, "Alpha", 0.5f));
        map.SetTagAction(this, "Alpha", 0.5f, () => heard.Add("same"));
        map.SetTagAction(this, "Alpha", 0.2f, () => heard.Add("early"));
        // Ignored, because 0.2 is already registered for this tag. Color is a tag of its own and
        // is not affected.
        map.SetTagAction(this, "Alpha", 0.3f, () => heard.Add("too late"));
        Assert.True(map.HasTag(this, "Alpha", 0.3f));
        map.InvokeActions();
        Assert.Equal(["color", "early"], heard);
    }

    [Fact]
    public void A_sequencer_can_be_defined_in_a_template()
    {
        var template = Template.Parse("test/motion", """
            <Template id="test/motion">
              <TestSequencer Activation="Never" Delay="0.5">
                <Step Target="#Panel" Duration="0.5"><TestMove To="8" Ease="curve 0,0 1,1"/></Step>
                <Step Target="#Panel" Duration="1"><TestMove To="9" Ease="OutBack"/></Step>
                <On event="OnSequenceComplete" call="#Panel.Active" arg="false"/>
              </TestSequencer>
              <Object name="Panel"/>
            </Template>
            """);
        var copy = template.Instantiate();
        var s = copy.Get<TestSequencer>()!;
        Assert.Equal(2, s.Duration);
        // The start time of a step leaves out the delay of the sequencer, whereas the duration of
        // 2 includes it: 0.5 + 0.5 + 1.
        Assert.Equal(0.5f, s.Steps[1].StartTime);
        s.PlayFromStart();
        Frames(45);
        var panel = copy.Find("Panel")!;
        // After 45 frames, or 0.75 s, the delay is over and the first step is half done. Its curve
        // is a straight line, so x is about 8 / 2 = 4.
        Assert.Equal(4, panel.LocalPosition.X, 0);
        Frames(80);
        Assert.False(panel.Active);
        Assert.Equal(9, panel.LocalPosition.X);
        // Playing the copy must not move the object in the template, or later copies would start
        // in the wrong place.
        Assert.Equal(0, template.Original.Find("Panel")!.LocalPosition.X);
    }
}
