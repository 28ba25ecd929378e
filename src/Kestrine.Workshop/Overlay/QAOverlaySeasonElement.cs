using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Screens.Season;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the season's levels and their rewards.</summary>
public sealed class QAOverlaySeasonElement : QAOverlayElement
{
    [Inject] readonly UserSeasons seasons = null!;
    [Inject] readonly UserRoostersClient userRoostersClient = null!;
    [Inject] readonly ContextHolder contextHolder = null!;

    int[] levels = [];
    TamberText state = null!;
    ToolDropDown levelChoice = null!;

    protected override void Setup(ToolList controls)
    {
        state = controls.Status();
        levelChoice = controls.DropDown([]);
        controls.Button("Reach this level of the season", SetLevel);
        controls.Button("Mark new levels as seen", () =>
        {
            userRoostersClient.SetSeen(UserSeasons.GetAnyNewSeasonLevelRoosterWildcardQuery());
            cheats.Say("New levels: seen");
        });
        controls.Button("Claim all of the season", ClaimAll);
    }

    protected override void Refresh()
    {
        state.SetLocalisedText(seasons.ActiveSeason is { } season
            ? $"Season {season.idLabel}, level {seasons.LevelIndex + 1}, {seasons.SeasonPoints} points" : "No season is on.");
        levels = seasons.HasActiveSeason
            ? [.. Enumerable.Range(0, seasons.MaxLevelIndex + 1).Where(level => level > seasons.LevelIndex)] : [];
        levelChoice.Setup([.. levels.Select(static level => $"Level {level + 1}")]);
    }

    void SetLevel()
    {
        var missing = levelChoice.Selected < 0 ? 0 : seasons.GetPointsRequiredForIndex(levels[levelChoice.Selected]) - seasons.SeasonPoints;
        if (missing > 0) Cheat(CheatType.Currency, missing, longValue1: seasons.SeasonPointsCurrency?.id ?? 0);
        else cheats.Say("There is no such level to reach.");
        Refresh();
    }

    void ClaimAll()
    {
        if (contextHolder.FrontendContext is not { } menus || !menus || menus.Container.Resolve<SeasonsFrontEnd>() == null)
        {
            cheats.Say("Only in the menus.");
            return;
        }

        var claimable = seasons.GetAllClaimableRewards().ToArray();
        if (claimable.Length == 0)
        {
            cheats.Say("There is nothing to claim.");
            return;
        }

        Close();
        foreach (var reward in claimable)
        {
            Season_ClaimLevel_MorvicAudit claim = new(gameConfig.Root)
            {
                levelIndex = reward.LevelIndex, premiumReward = reward.RewardType == UserSeasons.RewardType.Premium,
            };
            if (cheats.Run(claim, $"Level {reward.LevelIndex + 1}") is { } transaction)
                cheatUtils.CompleteTransactionAndMarkAsSeen(transaction);
        }
    }
}
