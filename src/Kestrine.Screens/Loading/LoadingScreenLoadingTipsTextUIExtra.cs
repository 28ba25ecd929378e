using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>Shows a tip, or something about the song's artist.</summary>
public sealed class LoadingScreenLoadingTipsTextUIExtra : LoadingScreenUIExtra
{
    /// <summary>
    /// Index of the last tip. Shared by all loading screens, so that two loading screens in a row don't show the same tip.
    /// </summary>
    static int latestTip = -1;

    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;

    [Authored] TamberText? loadingTipText = null;
    [Authored] SceneObject? loadingTipEnabledRoot = null;
    [Authored] bool artistLoadingTipsEnabled = true;
    [Authored] bool genericLoadingTipsEnabled = true;

    public override void AboutToOpen(LoadingScreen loadingScreen)
    {
        var tip = ChooseTip(loadingScreen.LoadingScreenDataProvider?.Song?.artist);
        GameObjectUtils.SetActiveIfExists(loadingTipEnabledRoot, tip is not null);
        if (tip is not null && loadingTipText)
            loadingTipText.SetLoc(tip);
    }

    Translation? ChooseTip(SongArtistTemplate? artist)
    {
        if (artistLoadingTipsEnabled && artist is { trivia.Length: > 0 } && artist.trivia.RandomChoice() is { } trivia)
            return trivia;
        var tips = genericLoadingTipsEnabled ? gameConfigHandle?.Data.LoadingTips.TipsLoc : null;
        if (tips is not { Length: > 0 }) return null;
        latestTip = (latestTip + Random.Shared.Next(1, Math.Max(2, tips.Length))) % tips.Length;
        return tips[latestTip];
    }
}
