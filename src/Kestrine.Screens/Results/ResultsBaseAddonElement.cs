using System.Collections;

namespace Kestrine.Screens.Results;

/// <summary>
/// An element that another feature adds to the results screen. The screen finds all such elements inside its own template.
/// </summary>
public abstract class ResultsBaseAddonElement : UIElement
{
    public abstract void Setup(SongResultsScreen screen, GameResultPlayerData result);

    /// <summary>Shows the element. Called after the play's score was shown, and before the buttons appear.</summary>
    public virtual IEnumerator Show() { yield break; }
}
