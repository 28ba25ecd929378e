using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Home;

/// <summary>One of several songs that come in, rise, wait and sink together.</summary>
public sealed class MedalCountAchievedSongElement : UIElement
{
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] MotionChainStep animateIn = null!, animateUp = null!, animateWait = null!, animateDown = null!;

    public void Setup(BeatmapTemplate beatmap) => songInfoElement.Setup(beatmap);

    public void SetupAnimations(
        ParallelChainStep animateInFlow, ParallelChainStep animateUpFlow, ParallelChainStep animateWaitFlow,
        ParallelChainStep animateDownFlow, SceneObject animateUpTarget, SceneObject animateDownTarget)
    {
        animateInFlow.Steps.Add(animateIn);
        animateUpFlow.Steps.Add(animateUp);
        animateWaitFlow.Steps.Add(animateWait);
        animateDownFlow.Steps.Add(animateDown);
        Aim(animateUp, animateUpTarget);
        Aim(animateDown, animateDownTarget);
    }

    static void Aim(MotionChainStep step, SceneObject target)
    {
        if (step.AnimSequencer is not FlowMotion motion) return;
        // The steps of a copied animation have no actions until they are initialised.
        foreach (var part in motion.Steps) part.Initialise();
        foreach (var move in motion.Steps.SelectMany(static part => part.Actions).OfType<UIAnimMoveToObjectAction>())
            move.TargetLocator = target;
    }
}
