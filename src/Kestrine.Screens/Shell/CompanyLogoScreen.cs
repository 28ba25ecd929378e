using System.Collections;

namespace Kestrine.Screens.Shell;

/// <summary>The first picture. The game starts behind it.</summary>
public sealed class CompanyLogoScreen : Component
{
    [Authored] FlowMotion anim = null!;
    /// <summary>So long the logo has the device for itself, where it would stutter otherwise.</summary>
    [Authored] public float WaitSecsBeforeLoadingAtLogo = 0;

    /// <summary>It has played to its end.</summary>
    public bool Complete { get; set; }

    public IEnumerator Play()
    {
        Complete = false;
        yield return anim.PlayCoroutine(SequenceEventActions.PlayForward);
        Complete = true;
    }
}
