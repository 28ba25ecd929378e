namespace Kestrine.Screens.Events;

/// <summary>
/// Shows by how much a song's season points are multiplied. If the song's difficulty gives extra points, the element has the colour of that
/// difficulty.
/// </summary>
public sealed class PaintedSongXpBonusElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? xpLabel = null;
    /// <summary>The translation id of a text that contains [multiplier].</summary>
    [Authored] string xpLoc = "event-points-multiplier";
    [Authored] PaintedSongXpBonusDifficultyElement? difficultyStates = null;
    [Authored] Graphic[] difficultyBonusTintables = [];
    [Authored] Color usualColour = Color.White;
    /// <summary>The icon that shows the multiplier, rounded down: for 2.5, it appears twice.</summary>
    [Authored] SceneObject? bonusXpIcon = null;

    readonly List<SceneObject> bonusXpIcons = [];

    protected override void OnCreated() => GameObjectUtils.SetActiveIfExists(bonusXpIcon, false);

    public void Setup(float multiplier, SongDifficulty? songDifficulty, bool multiplierDifferentToNormalDifficulty)
    {
        ShowIcons((int)multiplier);
        if (xpLabel) xpLabel.SetLoc(TamberLang.GetTranslator(xpLoc).Bind("multiplier", multiplier, maxDecimalPlaces: 1));
        var look = multiplierDifferentToNormalDifficulty
            ? gameConfig.SongDifficulty.FirstOrDefault(row => row.difficultyTag == songDifficulty) : null;
        var colour = look == null ? usualColour : GradientStringExtensions.GetColorFromHexString(look.iconColour);
        foreach (var graphic in difficultyBonusTintables) graphic.Color = colour;
        if (!difficultyStates) return;
        var defines = gameConfig.CommonDefines;
        var shown = multiplierDifferentToNormalDifficulty ? songDifficulty : defines.NormalDifficulty;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Normal] = shown == defines.NormalDifficulty;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Hard] = shown == defines.HardDifficulty;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Extreme] = shown == defines.ExtremeDifficulty;
    }

    void ShowIcons(int count)
    {
        if (!bonusXpIcon) return;
        while (bonusXpIcons.Count < count)
            bonusXpIcons.Add(vantorFactory.InstantiateFromPrefab(bonusXpIcon, bonusXpIcon.Parent)!);
        for (var i = 0; i < bonusXpIcons.Count; i++) bonusXpIcons[i].Active = i < count;
    }
}

/// <summary>The difficulty for which a song gives extra points.</summary>
public sealed class PaintedSongXpBonusDifficultyElement : TypedFlowMultiToggle<PaintedSongXpBonusDifficultyElement.State>
{
    public enum State { Normal, Hard, Extreme }
}
