namespace Kestrine.Game.Widgets.Songs;

/// <summary>A star's place, empty until it is earned.</summary>
public sealed class StarElement : UIElement
{
    [Authored] FlowMultiToggle? States = null;
    [Authored] string ActiveState = "Active";
    [Authored] UIRect? starSourceRectTransform = null;
    /// <summary>Animations that the surrounding screen plays.</summary>
    [Authored] public FlowMotion? GlowIntroAnim = null, FadeInAnim = null, FadeOutAnim = null;
    /// <summary>The images that these animations fade. During a fade both are active, whatever the state shows.</summary>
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

    /// <summary>Fades the star in or out when the next song has it and the last one hadn't, or the other way round.</summary>
    public void Change(bool was, bool now)
    {
        RestoreImages();
        if (ActiveStar) ActiveStar.Object.Active = true;
        if (InactiveStar) InactiveStar.Object.Active = true;
        var fade = now ? FadeInAnim : FadeOutAnim;
        if (was != now && fade) fade.PlayFromStart();
    }

    /// <summary>Undoes earlier fades. Otherwise a star that has faded out would be missing in the next song, too.</summary>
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

    /// <summary>Returns the star with this index, or the nearest one. Null until the row is set up.</summary>
    public StarElement? GetStar(int starIndex) =>
        starElements.Length == 0 ? null : starElements[Math.Clamp(starIndex, 0, starElements.Length - 1)];
}
