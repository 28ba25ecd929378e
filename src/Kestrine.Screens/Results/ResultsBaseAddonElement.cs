using System.Collections;

namespace Kestrine.Screens.Results;

/// <summary>A part that another feature adds to the results screen. Its template only needs to lie inside the screen's.</summary>
public abstract class ResultsBaseAddonElement : UIElement
{
    public abstract void Setup(SongResultsScreen screen, GameResultPlayerData result);

    /// <summary>Shows the part, after the play's own numbers and before the buttons.</summary>
    public virtual IEnumerator Show() { yield break; }
}
