using System.Collections;

namespace Kestrine.Screens.PlayerName;

/// <summary>The dialogs about a name come on the heels of others, and can let those go first.</summary>
public abstract class PlayerNameDialog : UIDialog
{
    const double SecondsForOthers = 0.3;

    /// <summary>When set, it stays hidden until the dialog before has gone, and what is left is blurred behind it.</summary>
    [Authored] SceneObject? visuals = null;

    protected bool TakesItsTime => visuals;

    protected override IEnumerator TransitionIn()
    {
        if (visuals)
        {
            visuals.Active = false;
            yield return new WaitSeconds(SecondsForOthers);
            EnableBackgroundBlur();
            visuals.Active = true;
        }
        yield return base.TransitionIn();
    }
}
