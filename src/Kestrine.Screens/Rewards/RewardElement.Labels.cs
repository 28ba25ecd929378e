namespace Kestrine.Screens.Rewards;

/// <summary>Shows the kind and the number of the rewards, in the labels and states that a template has for them.</summary>
public sealed partial class RewardElement
{
    const string SeasonSongState = "reward_seasonpass_gachabox";

    /// <summary>Has a state for each kind of reward, such as "reward_currency": see <see cref="GetKind"/>.</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Whether the number is shown even if it is 1.</summary>
    [Authored] bool verboseLabels = false;
    /// <summary>Ids of the texts below the picture, with the placeholder "amount" and, for boxes, "name".</summary>
    [Authored] string cardAmountLoc = "", currencyAmountLoc = "", emoteLoc = "", callingCardLoc = "", singleCaseLoc = "",
        multipleCaseLoc = "", profileLoc = "", cosmeticLoc = "";
    /// <summary>The labels of badges, which show the number of rewards.</summary>
    [Authored] TamberText[] countTexts = [];
    [Authored] string cardCountLoc = "", currencyCountLoc = "", emoteCountLoc = "", callingCardCountLoc = "", caseCountLoc = "";

    void ShowKind(BaseRewardTemplate? reward, bool isCards)
    {
        if (!state) return;
        state.Setup();
        var kind = GetKind(reward, isCards);
        // States that aren't about the kind of reward don't change.
        foreach (var entry in state.States.Where(static entry => entry.Name.StartsWith("reward_", StringComparison.Ordinal)))
            entry.IsOn = entry.Name == kind || entry.Name == SeasonSongState && reward is SeasonSongRewardTemplate;
    }

    static string? GetKind(BaseRewardTemplate? reward, bool isCards) => reward switch
    {
        _ when isCards => "reward_cards",
        CurrencyRewardTemplate => "reward_currency",
        GachaBoxRewardTemplate or SeasonSongRewardTemplate => "reward_gachabox",
        BeatmapRewardTemplate { Beatmap: not null } => "reward_beatmap",
        HardGatePassRewardTemplate => "reward_hardgatepass",
        EmojiRewardTemplate => "reward_emoji",
        CallingCardRewardTemplate => "reward_callingcard",
        ProfileIconRewardTemplate => "reward_profileicon",
        TrackSkinRewardTemplate => "reward_trackskin",
        CosmeticGachaBoxRewardTemplate => "reward_cosmeticbox",
        _ => null,
    };

    void ShowAmount(BaseRewardTemplate? reward, int count, CardTemplate? cards)
    {
        var isCards = cards != null;
        Show(hardGateRewardTime, reward is HardGatePassRewardTemplate);
        if (hardGateRewardTime && reward is HardGatePassRewardTemplate time) hardGateRewardTime.SetLoc(time.duration);

        if (!amountText) return;
        // By default, the number isn't shown if it is 1.
        var showsNumber = count > 1 || verboseLabels;
        if (reward is HardGatePassRewardTemplate pass) amountText.SetLoc(pass.duration);
        else if (GetAmountLoc(reward, count, isCards) is { Length: > 0 } own)
            amountText.SetLoc(showsNumber || isCards || reward is CurrencyRewardTemplate ? TranslateWithAmount(own, reward, count) : null);
        else if (reward is CurrencyRewardTemplate || cards?.currency != null) amountText.SetLoc(count);
        // If a badge shows the number, this label shows the name instead.
        else if (reward is SeasonSongRewardTemplate && (verboseLabels || count > 1 && countTexts.Length > 0))
            amountText.SetLoc(rewardElementTexts.GetShortTranslator(reward));
        else if (reward is CosmeticGachaBoxRewardTemplate || count == 1 && reward is SeasonSongRewardTemplate)
            amountText.SetLocalisedText("?");
        else if (showsNumber && (isCards || reward is GachaBoxRewardTemplate or SeasonSongRewardTemplate))
            amountText.SetLoc(TamberLang.GetTranslator("card-case-selection-num-cards").Bind("numCards", count));
        else amountText.ClearLoc();
    }

    string GetAmountLoc(BaseRewardTemplate? reward, int count, bool isCards) => reward switch
    {
        _ when isCards => cardAmountLoc,
        CurrencyRewardTemplate => currencyAmountLoc,
        GachaBoxRewardTemplate => count > 1 ? multipleCaseLoc : singleCaseLoc,
        EmojiRewardTemplate => emoteLoc,
        CallingCardRewardTemplate => callingCardLoc,
        ProfileIconRewardTemplate => profileLoc,
        CosmeticGachaBoxRewardTemplate => cosmeticLoc,
        _ => "",
    };

    /// <summary>Shows the number of rewards: always for currencies and boxes, for all others only if there are at least two.</summary>
    void ShowCounts(BaseRewardTemplate? reward, int count, bool isCards)
    {
        var loc = reward switch
        {
            _ when isCards => cardCountLoc,
            CurrencyRewardTemplate => currencyCountLoc,
            GachaBoxRewardTemplate or SeasonSongRewardTemplate => caseCountLoc,
            EmojiRewardTemplate => emoteCountLoc,
            CallingCardRewardTemplate => callingCardCountLoc,
            _ => "",
        };
        var isShown = loc.Length > 0 && (count > 1 || reward is CurrencyRewardTemplate or GachaBoxRewardTemplate);
        foreach (var text in countTexts)
            if (reward is HardGatePassRewardTemplate pass) text.SetLoc(pass.duration);
            else text.SetLoc(isShown ? TranslateWithAmount(loc, reward, count) : null);
    }

    static TamberLangTranslator TranslateWithAmount(string loc, BaseRewardTemplate? reward, int count)
    {
        var translator = TamberLang.GetTranslator(loc).Bind("amount", count);
        return reward is GachaBoxRewardTemplate { GachaBox.nameLoc: { } name } ? translator.Bind("name", name) : translator;
    }
}
