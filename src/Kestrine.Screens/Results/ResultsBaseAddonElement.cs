using System.Collections;

namespace Kestrine.Screens.Results;

/// <summary>What another feature adds to the results: its template only needs to lie inside the screen's.</summary>
public abstract class ResultsBaseAddonElement : UIElement
{
    public abstract void Setup(SongResultsScreen screen, GameResultPlayerData result);

    /// <summary>Its turn, after the play's own numbers and before the buttons.</summary>
    public virtual IEnumerator Show() { yield break; }
}
