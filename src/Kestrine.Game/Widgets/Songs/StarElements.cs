namespace Kestrine.Game.Widgets.Songs;

/// <summary>A star's place, empty until it is earned.</summary>
public sealed class StarElement : UIElement
{
    [Authored] FlowMultiToggle? States = null;
    [Authored] string ActiveState = "Active";
    [Authored] UIRect? starSourceRectTransform = null;
    /// <summary>For the screen around it to play.</summary>
    [Authored] public FlowMotion? GlowIntroAnim = null, FadeInAnim = null, FadeOutAnim = null;

    /// <summary>Where flying stars land, and where they start from.</summary>
    public UIRect StarSourceRectTransform => starSourceRectTransform ? starSourceRectTransform : Rect;

    public void Setup(bool active)
    {
        if (!States) return;
        States.Setup();
        States[ActiveState] = active;
    }

    /// <summary>The song before had this star and the next one hasn't, or the other way round.</summary>
    public void Change(bool was, bool now)
    {
        foreach (var motion in (FlowMotion?[])[GlowIntroAnim, FadeInAnim, FadeOutAnim])
            if (motion && motion.IsPlaying) motion.Skip();
        var fade = now ? FadeInAnim : FadeOutAnim;
        if (was != now && fade) fade.PlayFromStart();
    }
}

/// <summary>A row with a place for each star that a song can give.</summary>
public sealed class StarElements : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] StarElement? starElementPrefab = null;

    StarElement[] starElements = [];

    [Inject]
    void OnInject() => GameObjectUtils.SetActiveIfExists(starElementPrefab, false);

    public void Setup(Grade? grade) => Setup(grade?.starsForAchievingGrade ?? 0);

    public void Setup(int numberStarsToShow)
    {
        if (starElements.Length == 0) CreateStars();
        for (var i = 0; i < starElements.Length; i++) starElements[i].Setup(i < numberStarsToShow);
    }

    void CreateStars()
    {
        if (!starElementPrefab) return;
        starElementPrefab.Object.Active = true;
        starElements = new StarElement[gameConfig.Grades.Select(grade => grade.starsForAchievingGrade).DefaultIfEmpty().Max()];
        for (var i = 0; i < starElements.Length; i++)
            starElements[i] = vantorFactory.InstantiateFromPrefab(starElementPrefab, starElementPrefab.Object.Parent)!;
        starElementPrefab.Object.Active = false;
    }

    /// <summary>The nearest there is, once it has been set up.</summary>
    public StarElement? GetStar(int starIndex) =>
        starElements.Length == 0 ? null : starElements[Math.Clamp(starIndex, 0, starElements.Length - 1)];
}
