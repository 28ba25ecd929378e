namespace Kestrine.Game.Widgets.Songs;

/// <summary>A star, which is shown as empty until it is earned.</summary>
public sealed class StarElement : UIElement
{
    [Authored] FlowMultiToggle? States = null;
    [Authored] string ActiveState = "Active";
    [Authored] UIRect? starSourceRectTransform = null;
    [Authored] public FlowMotion? GlowIntroAnim = null, FadeInAnim = null, FadeOutAnim = null;
    /// <summary>The images of the earned and of the missing star. While the star fades in or out, both are active.</summary>
    [Authored] Image? ActiveStar = null, InactiveStar = null;

    /// <summary>The place where flying stars land, or from which they start.</summary>
    public UIRect StarSourceRectTransform => starSourceRectTransform ? starSourceRectTransform : Rect;

    public void Setup(bool active)
    {
        RestoreImages();
        if (ActiveStar) ActiveStar.Object.Active = active;
        if (!States) return;
        States.Setup();
        States[ActiveState] = active;
    }

    /// <summary>Fades the star in if only the next song has it, and out if only the last song had it.</summary>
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

/// <summary>A row of all the stars that a song can give.</summary>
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
