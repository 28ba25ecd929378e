namespace Kestrine.Screens.Menu;

/// <summary>Which tab of the menu is open, and whether the player has just come back from a play.</summary>
public sealed class MainMenuModel
{
    public enum Tab { None = 0, Main = 1, Leaderboard = 2, Shop = 3, Events = 4, Social = 5, Customisations = 6 }

    public event Action<Tab>? ActiveTabChanged;

    public Tab ActiveTab
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ActiveTabChanged?.Invoke(value);
        }
    }

    /// <summary>Whether a tab has already shown the last play's rewards. If so, the next tab doesn't show them again.</summary>
    public bool AnimateInFromSongShown { get; set; }
    public bool ComeFromRhythmGame { get; set; }
}
