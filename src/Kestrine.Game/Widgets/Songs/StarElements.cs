namespace Kestrine.Game.Widgets.Songs;

/// <summary>A star's place, empty until it is earned.</summary>
public sealed class StarElement : UIElement
{
    [Authored] FlowMultiToggle? States = null;
    [Authored] string ActiveState = "Active";
    [Authored] UIRect? starSourceRectTransform = null;
    /// <summary>For the screen around it to play.</summary>
    [Authored] public FlowMotion? GlowIntroAnim = null, FadeInAnim = null, FadeOutAnim = null;
    /// <summary>What those motions fade. Both are there while one gives way to the other, whatever the state shows.</summary>
    [Authored] Image? ActiveStar = null, InactiveStar = null;

    /// <summary>Where flying stars land, and where they start from.</summary>
    public UIRect StarSourceRectTransform => starSourceRectTransform ? starSourceRectTransform : Rect;

    public void Setup(bool active)
    {
        RestoreImages();
        if (ActiveStar) ActiveStar.Object.Active = active;
        if (!States) return;
        States.Setup();
        States[ActiveState] = active;
    }

    /// <summary>The song before had this star and the next one hasn't, or the other way round.</summary>
    public void Change(bool was, bool now)
    {
        RestoreImages();
        if (ActiveStar) ActiveStar.Object.Active = true;
        if (InactiveStar) InactiveStar.Object.Active = true;
        var fade = now ? FadeInAnim : FadeOutAnim;
        if (was != now && fade) fade.PlayFromStart();
    }

    /// <summary>A star that has faded away would be missing in the next song, too.</summary>
    void RestoreImages()
    {
        if (GlowIntroAnim) GlowIntroAnim.Clean();
        if (FadeInAnim) FadeInAnim.Clean();
        if (FadeOutAnim) FadeOutAnim.Clean();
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
