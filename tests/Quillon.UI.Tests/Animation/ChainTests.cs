/*
 * Exercises animation chains by building a FlowChain from template text, playing it, letting
 * frames pass and comparing what was logged with the expected order. The log is the static list in
 * LoudStep, which its steps write to and the tests add their own entries to, so the test class
 * clears it in its constructor before each test. The expected numbers fit about 60 frames per
 * second: a step of 1 second takes about 60 frames. Listeners on steps and chains let some tests
 * stop or restart a chain from inside its own callbacks.
 */
using System.Collections;
using System.Numerics;
using Quillon.UI.Animation.Chains;
using Vantor;
using Vantor.Animation;
using Vantor.Templates;

namespace Quillon.UI.Tests.Animation;

public sealed class LoudStep : BaseChainStep
{
    /// <summary>
    /// Static because the steps are created by the template, yet tests and steps must write to the
    /// same list. Entries left from one test would break exact comparisons in the next.
    /// </summary>
    public static readonly List<string> Heard = [];
    [Authored] public float Length;

    void Say(string what) => Heard.Add($"{what} {Name}");
    public override void Create() => Say("create");
    public override void Prepare() => Say("prepare");
    public override void Reset() => Say("reset");
    /// <summary>
    /// Setting Length to 0 is what ends a running Play, since its loop reads Length again on each
    /// pass.
    /// </summary>
    public override void Skip(SkipOverrideSettings? skipSettings) { Say("skip"); Length = 0; }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        IsActive = true;
        Say($"play ×{speed}");
        // With Length 0 the loop body never runs, so the step finishes without yielding and a
        // chain of such steps can end within the call to Play. The end time is fixed on entry; a
        // later change of Length matters only if it drops to 0.
        for (var end = Time.Now + Length; Length > 0 && Time.Now < end;) yield return null;
        IsActive = false;
    }
}

/// <summary>
/// Fails while playing. The yield comes first, so the exception is thrown when the step is resumed,
/// not when it is started.
/// </summary>
public sealed class FailingStep : BaseChainStep
{
    public override void Create() { }
    public override void Prepare() { }
    public override void Reset() { }
    public override void Skip(SkipOverrideSettings? skipSettings) { }

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        yield return null;
        throw new InvalidOperationException("As tested.");
    }
}

public sealed class ChainTests : EngineTest
{
    readonly List<string> heard = LoudStep.Heard;

    public ChainTests() => heard.Clear();

    /// <summary>
    /// The chain runs the steps on A and B, so the given text must define objects with both names.
    /// It may define more, which nested steps or animations refer to by name.
    /// </summary>
    static FlowChain Make(string steps) => Template.Parse("test/chain", $"""
        <Template id="test/chain"><FlowChain steps="#A #B"/>{steps}</Template>
        """).Instantiate().Get<FlowChain>()!;

    [Fact]
    public void Steps_are_created_and_played_in_order_but_prepared_in_reverse_order()
    {
        var chain = Make("""<Object name="A"><LoudStep/></Object><Object name="B"><LoudStep/></Object>""");
        chain.OnFinish.Add(() => heard.Add("finish"));
        chain.Play();
        // No frames need to pass here, because both steps have length 0. The complete log is there
        // when Play returns.
        Assert.Equal(["create A", "create B", "prepare B", "prepare A", "play ×1 A", "play ×1 B", "finish"], heard);
        Assert.False(chain.IsPlaying);
        chain.Play();
        // One run logs 7 entries, so 14 means that the second run went through as many calls as
        // the first.
        Assert.Equal(14, heard.Count);
    }

    [Fact]
    public void One_press_skips_the_animation_of_a_step_and_the_next_press_ends_its_wait()
    {
        var chain = Make("""
            <Object name="A"><LoudStep Length="9" skipMode="SkipOnAnyInput" continueMode="ContinueOnAnyInput"/></Object><Object name="B"><LoudStep/></Object>
            """);
        chain.Play();
        Frames(3);
        Press();
        Assert.Contains("skip A", heard);
        // These frames show that the first press is used up by the skip. If it also counted for
        // the wait, B would have played by now.
        Frames(3);
        Assert.DoesNotContain("play ×1 B", heard);
        Press();
        Frames(2);
        Assert.Contains("play ×1 B", heard);
        Assert.False(chain.IsPlaying);
    }

    /// <summary>
    /// Lets a frame pass after the touch begins and another after it ends, so both phases are seen
    /// separately.
    /// </summary>
    static void Press()
    {
        Input.Inject(0, TouchPhase.Began, Vector2.One);
        Frames();
        Input.Inject(0, TouchPhase.Ended, Vector2.One);
        Frames();
    }

    /// <summary>
    /// A frame count of 0 marks animations that never end by themselves. The others follow from the
    /// durations: 0.3 s is about 18 frames, and the 1 s clip about 60. The row with a continueDelay
    /// of 0.5 expects 32 and not 48, so the delay runs alongside the animation instead of after it.
    /// </summary>
    [Theory]
    [InlineData("""<MotionChainStep animSequencer="#Move"/>""", 20, 2)]
    [InlineData("""<MotionChainStep animSequencer="#Endless"/>""", 0, 2)]
    [InlineData("""<MotionChainStep animSequencer="#EndlessStep"/>""", 0, 2)]
    [InlineData("""<MotionChainStep animSequencer="#Move" continueMode="ContinueAfterTime" continueDelay="0.5"/>""", 32, 2)]
    [InlineData("""<AnimationChainStep anim="#Box" clip="@test/grow"/>""", 61, 3)]
    [InlineData("""<GroupChainStep steps="#C" delayBetween="0.5"/>""", 31, 1)]
    [InlineData("""<ProxyChainStep proxyStep="#D"/>""", 61, 3)]
    public void A_step_ends_when_its_animation_has_ended_or_is_skipped(string step, int frames, float scale)
    {
        // The clip moves scale.x from 1 at 0 s to 3 at 1 s, which gives the final scale of 3 in
        // the rows that use it.
        Assets.Provide("test/grow", Clip.Parse("test/grow", ". scale.x 0,1 1,3"));
        var chain = Make($"""
            <Object name="A">{step}</Object><Object name="B"><LoudStep/></Object><Object name="C"><LoudStep/></Object>
            <Object name="D"><AnimationChainStep anim="#Box" clip="@test/grow"/></Object>
            <Object name="Box"><ClipPlayer/></Object>
            <TestSequencer id="Move" Activation="Never"><Step Target="#Box" Duration="0.3"><Scale Direction="OutTo" Scale="2 2 2"/></Step></TestSequencer>
            <TestSequencer id="Endless" Activation="Never" LoopSettings.Enabled="true" LoopSettings.LoopCount="-1"><Step Target="#Box"><Scale Direction="OutTo" Scale="2 2 2"/></Step></TestSequencer>
            <TestSequencer id="EndlessStep" Activation="Never"><Step Target="#Box" LoopSettings.Enabled="true" LoopSettings.LoopCount="-1"><Shake/></Step></TestSequencer>
            """);
        var box = chain.Object.Find("Box")!;
        if (frames > 0)
        {
            chain.Play();
            var passed = 0;
            // The limit of 100 turns a chain that does not end into a failed range check instead
            // of a test that hangs.
            for (; chain.IsPlaying && passed < 100; passed++) Frames();
            Assert.InRange(passed, frames - 3, frames + 2);
            Assert.Equal(scale, box.LocalScale.X, 0.01);
            chain.Reset();
            Assert.Equal(1, box.LocalScale.X);
        }
        // Every row gets here, and after 3 frames its animation is still running, so the skip has
        // something to cut short.
        chain.Play();
        Frames(3);
        chain.ForceSkipImmediate();
        Frames(3);
        Assert.False(chain.IsPlaying);
    }

    [Fact]
    public void A_stopped_chain_can_be_played_again()
    {
        var chain = Make("""<Object name="A"><LoudStep Length="9"/></Object><Object name="B"><LoudStep/></Object>""");
        chain.Play();
        Frames(2);
        chain.Object.Active = false;
        Assert.False(chain.IsPlaying);
        // The object has not been activated again, and Play must start the chain all the same.
        chain.Play();
        Assert.True(chain.IsPlaying);
        chain.ForceSkipImmediate();
        Frames(2);
        Assert.False(chain.IsPlaying);
    }

    /// <summary>A step of length 0 finishes within the call that plays its chain. A longer one finishes in a later frame.</summary>
    [Theory]
    [InlineData("0"), InlineData("0.1")]
    public void A_step_can_stop_or_restart_its_chain_when_it_finishes(string length)
    {
        var chain = Make($"""<Object name="A"><LoudStep Length="{length}"/></Object><Object name="B"><LoudStep Length="1"/></Object>""");
        chain.OnFinish.Add(() => heard.Add("finish"));
        // The listener below reads this variable at each call, so the test can change the reaction
        // without adding a second listener.
        Action? answer = chain.Stop;
        chain.Steps[0]!.OnFinish.Add(() => answer?.Invoke());
        chain.Play();
        Frames(20);
        Assert.False(chain.IsPlaying);
        Assert.DoesNotContain("play ×1 B", heard);

        answer = () =>
        {
            // Cleared before restarting: with length 0, step A finishes inside the inner Play and
            // would call this again without end.
            answer = null;
            chain.Stop();
            chain.Play();
        };
        chain.Play();
        Frames(20);
        // B lasts about 60 frames, so the restarted chain is still busy after 20 and done after 60
        // more.
        Assert.True(chain.IsPlaying);
        Frames(60);
        Assert.False(chain.IsPlaying);
        Assert.Equal(["play ×1 B", "finish"], heard[^2..]);
        Assert.Single(heard, "finish");
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2)]
    public void A_step_stays_finished_if_it_stops_its_chain_without_restarting_it(int times)
    {
        var chain = Make("""<Object name="A"><LoudStep/></Object><Object name="B"><LoudStep/></Object>""");
        var step = (LoudStep)chain.Steps[0]!;
        step.OnFinish.Add(() =>
        {
            // The first run used length 0 and finished inside Play. With length 1 a restarted step
            // is still playing when the outer Play returns, and its finish does not call this
            // listener again meanwhile.
            step.Length = 1;
            chain.Stop();
            for (var i = 0; i < times; i++)
            {
                chain.Stop();
                chain.Play();
            }
        });
        chain.Play();
        Assert.Equal(times == 0 ? BaseChainStep.PlaySteps.Finished : BaseChainStep.PlaySteps.Playing, step.CurrentStep);
    }

    [Fact]
    public void A_restarted_chain_does_not_continue_its_earlier_preparation()
    {
        var chain = Make("""<Object name="A"><LoudStep Length="1"/></Object><Object name="B"><LoudStep/></Object>""");
        Action? answer = () =>
        {
            answer = null;
            chain.Stop();
            chain.Play();
        };
        // Preparation runs in reverse, so B reports first, while the outer run still has A to
        // prepare. The inner Play goes on to start A, and the log must end there even though
        // control then returns to the outer run.
        chain.Steps[1]!.OnPrepared.Add(() => answer?.Invoke());
        chain.Play();
        Assert.Equal(["prepare A", "play ×1 A"], heard[^2..]);
    }

    [Theory]
    [InlineData("interStepWait.continueMode='ContinueAfterTime' interStepWait.continueDelay='1'")]
    [InlineData("staggerDelay='1'")]
    public void A_haste_multiplier_shortens_the_delay_and_the_duration_of_each_further_parallel_step(string wait)
    {
        var chain = Make($"""
            <Object name="A"><ParallelChainStep steps="#1 #2 #3" hasteMultiplier="2" {wait}/></Object>
            <Object name="B"><LoudStep/></Object>
            <Object name="1"><LoudStep Length="2"/></Object><Object name="2"><LoudStep/></Object><Object name="3"><LoudStep/></Object>
            """);
        // The sum is 1 + 0.5 + 0.25, one term for each of the three steps, halved each time.
        Assert.Equal(1.75f, ((ParallelChainStep)chain.Steps[0]!).GetTotalStaggerDelay());
        chain.Play();
        // Step 2 is due after 1 / 2 = 0.5 s, near frame 30, and step 3 after another 0.25 s, near
        // frame 45. LoudStep logs its speed but does not use it, so step 1 takes its full 2 s and
        // holds B back until about frame 120, between the checks at 108 and 128.
        Frames(27);
        Assert.DoesNotContain("play ×2 2", heard);
        Frames(6);
        Assert.Contains("play ×2 2", heard);
        Frames(15);
        Assert.Contains("play ×4 3", heard);
        Frames(60);
        Assert.DoesNotContain("play ×1 B", heard);
        Frames(20);
        Assert.Contains("play ×1 B", heard);
    }

    [Fact]
    public void A_press_ends_only_the_parallel_step_that_waits_for_it()
    {
        var chain = Make("""
            <Object name="A"><ParallelChainStep steps="#1 #2"/></Object><Object name="B"><LoudStep/></Object>
            <Object name="1"><LoudStep Length="1"/></Object><Object name="2"><LoudStep continueMode="ContinueOnAnyInput"/></Object>
            """);
        ((ParallelChainStep)chain.Steps[0]!).Steps[1]!.OnFinish.Add(() => heard.Add("finish 2"));
        chain.Play();
        Frames(3);
        // Step 2 has no length and is held by its wait alone, while step 1 still has most of its
        // 60 frames to go.
        Press();
        Assert.Equal("finish 2", heard[^1]);
        Frames(60);
        Assert.False(chain.IsPlaying);
    }

    [Fact]
    public void A_skip_starts_the_remaining_parallel_steps_at_once_even_if_one_has_failed()
    {
        var chain = Make("""
            <Object name="A"><ParallelChainStep steps="#1 #2 #3" interStepWait.continueMode="ContinueAfterTime" interStepWait.continueDelay="9"/></Object>
            <Object name="B"><LoudStep/></Object>
            <Object name="1"><FailingStep/></Object><Object name="2"><LoudStep/></Object><Object name="3"><LoudStep/></Object>
            """);
        chain.Play();
        Frames(3);
        Assert.Single(TakeErrors());
        Assert.DoesNotContain("play ×1 2", heard);
        // The factor of 2 does not show up in the log: the remaining steps are still played at ×1.
        chain.ForceSkipFastForward(2);
        Frames(3);
        Assert.Equal(["play ×1 2", "play ×1 3", "play ×1 B"], heard[^3..]);
        Assert.False(chain.IsPlaying);
    }

    /// <summary>
    /// The wait of 2 s takes about 120 frames, and the skip comes after 60. An immediate skip ends
    /// it a frame or two later. At speed 4 the other 60 frames shrink to 15, so it ends near frame
    /// 75.
    /// </summary>
    [Theory]
    [InlineData(BaseChainStep.SkipType.Immediate, 0, 62)]
    [InlineData(BaseChainStep.SkipType.FastForward, 4, 77)]
    public void A_wait_ends_at_once_or_passes_faster_when_its_chain_is_skipped(BaseChainStep.SkipType type, float speed, int frames)
    {
        var chain = Make("""<Object name="A"><WaitChainStep WaitDuration="2"/></Object><Object name="B"><LoudStep/></Object>""");
        chain.Play();
        Frames(60);
        chain.ForceSkip(type, speed);
        var passed = 60;
        for (; chain.IsPlaying; passed++) Frames();
        Assert.InRange(passed, frames - 2, frames + 1);
    }
}
