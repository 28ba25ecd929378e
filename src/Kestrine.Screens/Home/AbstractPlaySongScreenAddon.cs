using System.Collections;

namespace Kestrine.Screens.Home;

/// <summary>A part of the home screen that another feature adds. Its template only has to be placed inside the screen's template.</summary>
public abstract class AbstractPlaySongScreenAddon : Component
{
    public virtual void TransitionIn() { }
    public virtual void OnTransitionInComplete() { }
    public virtual void TransitionOut() { }
    /// <summary>Shows the rewards of the last play that belong to this part, during the screen's entrance.</summary>
    public virtual IEnumerator ShowRewards(PlaySongScreen playSongScreen) { yield break; }
}
