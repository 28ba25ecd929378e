namespace Kestrine.Rules.Giving;

/// <summary>
/// Gives each kind of reward through the system that owns that part of the profile. A reward that can't be given is skipped.
/// </summary>
public sealed partial class RewardSystem : IRewardSystem
{
    // Rewards that can't be given are only logged as warnings, since an error would restart the game.
    const string Channel = "Transactions";

    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly UnlockSongProcess unlockSongProcess = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CardGachaBoxSystem cardGachas = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly UserStarMilestones starMilestones = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly Season_SeasonCmds seasonCmds = null!;
    [Inject] readonly HardGates hardGates = null!;
    [Inject] readonly LiveOpsBundlesSystem liveOpsBundlesSystem = null!;

    /// <summary>The transaction, parent step and options that apply to all parts of a grant.</summary>
    readonly record struct Grant(Transaction Transaction, TransactionStep? ParentStep, RewardSource Source, RewardSystemOptions Options)
    {
        public Grant Under(TransactionStep? step) => this with { ParentStep = step };
    }

    public Transaction CreateTransaction(RewardSource source)
    {
        var transaction = container.CreateInstance<Transaction>();
        transaction.Setup(source);
        return transaction;
    }

    public Transaction? AddRewardsFromTO(
        IEnumerable<BaseRewardTO?>? rewardTOs, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options, RewardSource? overrideRewardSource)
    {
        foreach (var reward in rewardTOs ?? [])
            if (reward != null) transaction = AddRewardFromTO(reward, transaction, parentStep, options, overrideRewardSource);
        return transaction;
    }

    public Transaction? AddRewardsFromTemplate(
        IEnumerable<BaseRewardTemplate?>? rewardTemplates, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options, RewardSource? overrideRewardSource)
    {
        foreach (var reward in rewardTemplates ?? [])
            if (reward != null) transaction = AddRewardFromTemplate(reward, transaction, parentStep, options, overrideRewardSource);
        return transaction;
    }

    public Transaction AddRewardFromTemplate(
        BaseRewardTemplate? rewardTemplate, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options, RewardSource? overrideRewardSource)
    {
        var grant = Begin(transaction, parentStep, options, overrideRewardSource);
        Give(rewardTemplate, grant);
        return grant.Transaction;
    }

    public Transaction AddRewardFromTO(
        BaseRewardTO rewardTO, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options, RewardSource? overrideRewardSource)
    {
        var grant = Begin(transaction, parentStep, options, overrideRewardSource);
        Give(rewardTO, grant);
        return grant.Transaction;
    }

    Grant Begin(Transaction? transaction, TransactionStep? parentStep, RewardSystemOptions options, RewardSource? overrideRewardSource)
    {
        var source = overrideRewardSource ?? transaction?.Source ?? RewardSource.Unknown;
        return new(transaction ?? CreateTransaction(source), parentStep, source, options);
    }

    void Give(BaseRewardTemplate? reward, Grant to)
    {
        switch (reward)
        {
            case CurrencyRewardTemplate currency: GiveCurrency(currency.Currency, currency.Amount, to); break;
            case BeatmapRewardTemplate song: GiveSong(song.Beatmap, GetBeatmapRewardSource(to.Source), to); break;
            case GachaBoxRewardTemplate box: GiveBox(box, to); break;
            case SeasonSongRewardTemplate: GiveSeasonSong(to); break;
            case CardRewardTemplate card: GiveCards(card.card, card.amount, null, to); break;
            case VenueRewardTemplate venue:
                if (venue.Venue != null) starMilestones.OnVenueRewardClaimed(venue, to.Transaction, to.ParentStep, to.Source);
                break;
            case HardGatePassRewardTemplate pass: hardGates.Cmd_ConsumeHardGatePassReward(pass, to.Transaction, to.ParentStep); break;
            case SeasonPremiumPassRewardTemplate pass: seasonCmds.ClaimPremiumPass(pass, to.Transaction, to.ParentStep, to.Source); break;
            case SeasonLevelRewardTemplate levels: GiveSeasonLevels(levels, to); break;
            case LiveOpsBundleRewardTemplate bundle: GiveBundleOnSale(bundle, to); break;
            case EmojiRewardTemplate emoji: GiveCosmetic(emoji.emoji, to); break;
            case CallingCardRewardTemplate card: GiveCosmetic(card.callingCard, to); break;
            case TrackSkinRewardTemplate skin: GiveCosmetic(skin.trackSkin, to); break;
            case ProfileIconRewardTemplate icon: GiveCosmetic(icon.profileIcon, to); break;
            case CosmeticGachaBoxRewardTemplate box: cosmeticRewards.Cmd_UnlockCosmetic(
                box, to.Transaction, to.ParentStep, to.Source); break;
            default:
                Logger.WarnCh(Channel, "Unknown BasicTemplateRewardTO type to create transaction for -", reward?.GetType().Name ?? "NULL");
                break;
        }
    }

    void Give(BaseRewardTO reward, Grant to)
    {
        switch (reward)
        {
            case CurrencyRewardTO currency: GiveCurrency(currency.Currency?.currency, currency.Currency?.amount ?? 0, to); break;
            case BeatmapRewardTO song:
                GiveSong(
                    song.Beatmap, song.RewardedSource != BeatmapRewardSource.NA ? song.RewardedSource : GetBeatmapRewardSource(to.Source),
                    to);
                break;
            case GachaBoxRewardTO box: GiveBox(box, null, to); break;
            case FeaturedSongRewardTO songs: GiveFeaturedSongs(songs, to); break;
            case LiveOpsBundleRewardTO bundle: GiveBoughtBundle(bundle, to); break;
            case BasicTemplateRewardTO basic: Give(basic.rewardTemplate, to); break;
            case UnlimitedPlayRewardTO pass: hardGates.Cmd_ConsumeUnlmitedPlayReward(pass, to.Transaction, to.ParentStep); break;
            case EmojiRewardTO emoji: GiveCosmetic(emoji.emojiTemplate, to); break;
            case CallingCardRewardTO card: GiveCosmetic(card.callingCardTemplate, to); break;
            case ProfileIconRewardTO icon: GiveCosmetic(icon.profileIconTemplate, to); break;
            case TrackSkinRewardTO skin: GiveCosmetic(skin.trackSkinTemplate, to); break;
            case CosmeticGachaBoxRewardTO box:
                if (box.cosmeticGachaBoxTemplate is { } template) Give(template, to);
                break;
            case CardRewardTO card: GiveCards(card.Card, card.amount, null, to); break;
            default:
                Logger.WarnCh(Channel, "Unknown reward type to create transaction for -", reward.GetType().Name);
                break;
        }
    }

    void GiveCurrency(CurrencyDefinition? currency, int amount, Grant to)
    {
        if (currency == null) return;
        var takes = amount < 0 && to.Options.allowNegativeCurrencyRewards;
        // Currency that is taken back doesn't reduce the progress of boxes.
        if (!takes && campaignGachaBoxesSystem.IsCurrencyForCampaignGachaBoxes(currency))
            campaignGachaBoxesSystem.Cmd_AddCurrency(currency, amount, to.Transaction, to.ParentStep, to.Source, to.Options);
        if (currency.id == gameConfig.ShopSettings.PlayerNameChangeSettings?.currency?.id)
            to.Transaction.AddStep(new PlayerNameChangeTransactionStep(gameConfig.Root, amount), to.ParentStep);

        if (takes)
        {
            var balance = currencies.GetActualValue(currency);
            currencies.TryDecrease(
                currency, to.Options.capCurrenciesAtZero ? -Math.Max(-balance, amount) : -amount, to.Transaction, to.ParentStep);
        }
        else currencies.Increase(currency, amount, to.Transaction, to.ParentStep);

        if (starMilestonesSystem.IsCurrencyForMilestones(currency))
            Logger.WarnWithCode(Channel, ErrorCodes.TriedToRewardStarCurrency, "You can no longer reward star currency.");
        seasonCmds.Cmd_OnCurrencyGiven(currency, amount);
    }

    /// <summary>Gives a song, unless the player owns it. Callers that want to give something else instead must check this first.</summary>
    void GiveSong(BeatmapTemplate? beatmap, BeatmapRewardSource source, Grant to)
    {
        if (beatmap != null && !beatmaps.IsOwned(beatmap)) unlockSongProcess.Cmd_UnlockSong(beatmap, source, to.Transaction, to.ParentStep);
    }

    void GiveFeaturedSongs(FeaturedSongRewardTO reward, Grant to)
    {
        var featured = reward.BeatmapSelection?.beatmaps ?? [];
        FeaturedSongTransactionStep step = new(featured);
        to.Transaction.AddStep(step, to.ParentStep, to.Source);
        var isOffer = to.Source is RewardSource.ShopFeaturedSong or RewardSource.ShopItemList;
        var source = isOffer ? BeatmapRewardSource.ShopFeaturedSong : GetBeatmapRewardSource(to.Source);
        foreach (var beatmap in featured) GiveSong(beatmap, source, to.Under(step));
    }

    void GiveCosmetic(TesselItem? cosmetic, Grant to)
    {
        if (cosmetic != null) cosmeticRewards.Cmd_Unlock(cosmetic, to.Transaction, to.ParentStep, to.Source);
    }

    void GiveSeasonSong(Grant to)
    {
        var left = userSeasons.SongsLeft.ToList();
        if (left.Count == 0) return;
        var beatmap = left[new MorvicRandom(userRandoms.GetNextRandomGachaSeed()).Range(0, left.Count)];
        unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.ShopRecordBox, to.Transaction, to.ParentStep);
        if (to.Transaction.FindAllStepsOfType<SongAddedTransactionStep>().Find(step => step.Beatmap?.id == beatmap.id) is { } added)
            added.GachaBoxVisual = seasonSettings.seasonBoxVisual;
    }

    bool CanGiveSong(BeatmapTemplate? beatmap) => beatmap != null && campaignSongs.IsUserPlayable(beatmap) && !beatmaps.IsOwned(beatmap);

    /// <summary>Gives the points that the next levels need. If the season has fewer levels left, only the points for these.</summary>
    void GiveSeasonLevels(SeasonLevelRewardTemplate reward, Grant to)
    {
        int from = userSeasons.LevelIndex, until = Math.Min(from + reward.NumLevels, userSeasons.MaxLevelIndex);
        // Before the first level, the index is -1, which requires 0 points.
        var points = userSeasons.GetPointsRequiredForIndex(until) - userSeasons.GetPointsRequiredForIndex(from);
        if (until <= from || points < 1) return;
        GiveCurrency(seasonSettings.pointsCurrency, points, to with { Source = to.Transaction.Source });
        // The season's own screen shows the new levels.
        userTransactions.MarkSettledTransactionStepsSeen(to.Transaction);
    }

    /// <summary>Converts the source of a reward into the origin that is stored with a song.</summary>
    static BeatmapRewardSource GetBeatmapRewardSource(RewardSource source) => source switch
    {
        RewardSource.ProfileStart => BeatmapRewardSource.FTUEStartingRewards,
        RewardSource.Cheat => BeatmapRewardSource.Cheat,
        RewardSource.ClaimableReward => BeatmapRewardSource.Gift,
        RewardSource.SongRemoval or RewardSource.BeatmapReplacement => BeatmapRewardSource.SongReplacement,
        RewardSource.StarMilestone => BeatmapRewardSource.StarMilestone,
        RewardSource.DeeplinkReward => BeatmapRewardSource.DeeplinkReward,
        RewardSource.AppleMusicSyncReward => BeatmapRewardSource.AppleMusicSyncReward,
        RewardSource.FreeSongChoicePromoReward => BeatmapRewardSource.FreeSongChoicePromoReward,
        RewardSource.SeasonChangeReward or RewardSource.SeasonLevelFreeReward or RewardSource.SeasonLevelPremiumReward
            or RewardSource.SeasonBuyLevel => BeatmapRewardSource.SeasonPassLevel,
        RewardSource.LiveOpsBundle => BeatmapRewardSource.LiveOpsBundle,
        RewardSource.SongLeaderboardEvent or RewardSource.SongLeaderboardEventBuySong or RewardSource.SongLeaderboardEventBuyAttempt
            or RewardSource.SongLeaderboardEventBuyTicket => BeatmapRewardSource.SongLeaderboardEvent,
        RewardSource.SongLeaderboardEventWheelPrize => BeatmapRewardSource.SongLeaderboardEventRank,
        RewardSource.AdTotaliserReward => BeatmapRewardSource.AdTotaliser,
        RewardSource.TotaliserEventReward => BeatmapRewardSource.TotaliserEvent,
        RewardSource.ReactivationBundle => BeatmapRewardSource.ReactivationBundle,
        _ => BeatmapRewardSource.NA,
    };
}
