using System.Collections;

namespace Kestrine.Screens.Shell;

/// <summary>Shows the company's logo while the game starts.</summary>
public sealed class CompanyLogoScreen : Component
{
    [Authored] FlowMotion anim = null!;
    /// <summary>Seconds for which loading pauses while the logo is shown. Otherwise its animation would stutter on slow devices.</summary>
    [Authored] public float WaitSecsBeforeLoadingAtLogo = 0;

    /// <summary>Whether the logo's animation has ended.</summary>
    public bool Complete { get; set; }

    public IEnumerator Play()
    {
        Complete = false;
        yield return anim.PlayCoroutine(SequenceEventActions.PlayForward);
        Complete = true;
    }
}
