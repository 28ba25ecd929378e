/*
 * Follows cosmetics from being given and chosen to being removed from the game. The constructor
 * fills the config with a few emojis, cards, icons and skins and starts a session, which gives the
 * player the starting ones. Tests give more through the reward system, select them with commands,
 * and may then shorten the config lists and start another session. That session start is what
 * repairs selections and records removed cosmetics for compensation, so config changes have to
 * come before it. Services are resolved again afterwards, as the profile has been reloaded.
 */
using Quillon.Base.Text;

namespace Kestrine.Rules.Tests.Cosmetics;

public class CosmeticsTests : RulesTest
{
    /// <summary>
    /// Only the emojis carry this tag, so a box that draws by it can give nothing but emojis. It is
    /// also the fallback tag for rewards.
    /// </summary>
    readonly CosmeticRewardTag spare;
    readonly EmojiTemplate[] emojis;
    readonly CallingCardTemplate[] cards;
    readonly LiveOpsProfileIconTemplate[] icons;
    readonly LiveOpsTrackSkinTemplate[] skins;
    readonly LiveOpsCallingCardsConfig cardConfig;
    readonly LiveOpsTrackSkinConfig skinConfig;

    public CosmeticsTests()
    {
        // The config must be complete before StartNextSession at the end, because the session
        // start reads the starting cosmetics from it.
        spare = new(Root) { id = 1, idLabel = "spare" };
        Config.CosmeticRewardTags = Config.CosmeticSettings.fallbackRewardTags = [spare];
        Config.CommonCurrencies.SoftCurrency = new(Root) { id = 1, idLabel = "coins" };
        Config.Currencies = [Config.CommonCurrencies.SoftCurrency];
        // Given when no cosmetic of the removed kind is left to hand out. A test recognises it by
        // the amount of 7.
        Config.CosmeticSettings.secondaryCompensationReward = new CurrencyRewardTemplate(Root)
        {
            Currency = Config.CommonCurrencies.SoftCurrency, Amount = 7,
        };
        Config.Emojis = emojis = [.. Enumerable.Range(1, 3)
            .Select(id => new EmojiTemplate(Root) { id = (uint)id, idLabel = "emoji" + id, rewardTags = [spare] })];
        cardConfig = Root.GetDb<LiveOpsCallingCardsConfig>()!;
        cardConfig.CallingCards = cards = [.. Enumerable.Range(1, 3)
            .Select(id => new CallingCardTemplate(Root) { id = (uint)id, idLabel = "card" + id })];
        // The third card is left out, so there is one card that the player doesn't own at first.
        cardConfig.CallingCardSettings = new(Root) { StartingCallingCards = [cards[0], cards[1]] };
        var iconConfig = Root.GetDb<LiveOpsProfileIconConfig>()!;
        iconConfig.LiveOpsProfileIcons = icons = [new(Root) { id = 1, idLabel = "icon" }];
        // The only icon is also a starting one, so no other icon can ever replace it.
        iconConfig.ProfileIconSettings = new(Root) { startingProfileIcons = icons };
        Config.SongGenres = [new(Root) { id = 1 }, new(Root) { id = 2 }];
        skinConfig = Root.GetDb<LiveOpsTrackSkinConfig>()!;
        // The third skin is limited to the second genre; the other two fit both.
        skinConfig.LiveOpsTrackSkins = skins =
        [
            new(Root) { id = 1, idLabel = "plain" }, new(Root) { id = 2, idLabel = "neon" },
            new(Root) { id = 3, idLabel = "rock", genreLimits = [Config.SongGenres[1]] },
        ];
        skinConfig.TrackSkinSettings = new(Root) { startingTrackSkins = [skins[0]], defaultSkin = skins[0], genres = Config.SongGenres };
        // Both features share one flag, which is on. Setting a feature's flag to null turns it
        // off.
        Config.FeatureFlags.TrackSkinsEnabled = Config.FeatureFlags.ResolveTransactionsAfterCosmeticsRemoval = new(
            Root) { matches = [new(Root)] };
        StartNextSession();
    }

    /// <summary>
    /// Moves the clock, reloads the profile and starts a session, in this order. The error message
    /// is part of the assertion, so a failed start is reported here and not as a puzzling
    /// difference later.
    /// </summary>
    void StartNextSession()
    {
        Now = Now.AddDays(1);
        Reload();
        var started = StartSession();
        Assert.True(started.IsSuccessful, started.ErrorMessage);
    }

    /// <summary>
    /// With null the reward system opens a new transaction; otherwise the steps are added to the
    /// given one.
    /// </summary>
    Transaction Give(Transaction? transaction, params BaseRewardTemplate[] rewards) =>
        Get<IRewardSystem>().AddRewardsFromTemplate(rewards, transaction, null)!;

    [Fact]
    public void A_new_player_starts_with_default_cosmetics()
    {
        Assert.Contains(Profile.playerVisuals!.callingCard!.template, cardConfig.CallingCardSettings!.StartingCallingCards);
        Assert.Equal(icons[0], Profile.playerVisuals.profileIcon);
        // Reads both genres without falling back to the global skin, then appends the global skin.
        // All three must have been set to the default.
        Assert.Equal([skins[0], skins[0], skins[0]], Config.SongGenres.Select(
            genre => Get<UserTrackSkins>().GetSelectedTrackSkinForGenre(genre, false)).Append(Get<UserTrackSkins>().Data.globalSkin));
        // Starting cosmetics are not announced as new.
        Assert.Empty(Profile.transactions!.unseenTransactions);
        // Every device shows the same banner for a player.
        Assert.Equal(1099313834, StableHash.Of("abc"));
        // The card is fixed for this ID and must be one of the two starting cards.
        Assert.Equal(cards[1], Get<CallingCardSystem>().GenerateStartingBannerFromPlayerClide("abc"));
    }

    [Fact]
    public void A_cosmetic_box_gives_only_cosmetics_that_the_player_does_not_own()
    {
        // The box offers two kinds: cards by name and, through the tag, the three emojis. That
        // makes it mixed, whereas the tag alone gives an emote box.
        CosmeticGachaBoxRewardTemplate box = new(Root) { banners = [cards[0], cards[2]], rewardTags = [spare] };
        Assert.Equal(CosmeticBoxType.MixedMerch, Get<CosmeticRewardsSystem>().GetCosmeticBoxType(box));
        Assert.Equal(CosmeticBoxType.Emote, Get<CosmeticRewardsSystem>().GetCosmeticBoxType(new(Root) { rewardTags = [spare] }));
        Assert.Equal(CosmeticBoxType.MixedMerch, Get<CosmeticRewardsSystem>().GetCosmeticBoxType(new(Root)));

        // Four items are still missing: three emojis and the third card, as the first card is
        // owned from the start. Four boxes therefore give them all.
        var transaction = Give(null, box, box, box, box);
        Assert.Equal(4, transaction.FindAllStepsOfType<CosmeticRewardTransactionStep>().Count);
        // Three emojis, and two starting cards plus the one from a box.
        Assert.Equal((3, 3), (Profile.emojis!.unlockedEmojis.Count, Profile.callingCards!.unlockedCallingCards.Count));
        // Taken once the box has run dry. Another box must add no step and must leave the seed
        // unchanged, so that an empty box doesn't shift later draws.
        var seed = Get<UserRandoms>().GetCurrentRandomGachaSeed();
        Assert.False(Get<IRewardSystem>().HasContentToBeRewarded(box));
        Give(transaction, box);
        Assert.Equal((4, seed), (transaction.RawSteps.Count, Get<UserRandoms>().GetCurrentRandomGachaSeed()));

        // A cosmetic that is given outside of a box is shown, too.
        Give(transaction, new TrackSkinRewardTemplate(Root) { trackSkin = skins[1] });
        Assert.Equal(skins[1], transaction.FindStepOfType<TrackSkinUnlockedTransactionStep>(YesNoAny.No)?.TrackSkin);
        // The skin's id is 2, which is the number in the string.
        Assert.Contains("ts_2", Profile.roosters!.queryStrings);
    }

    [Fact]
    public void A_reward_that_the_player_already_owns_is_replaced_by_another_cosmetic_of_its_kind()
    {
        // The player must own the emoji first, or there would be no reason to replace it. The
        // replacement then offers the two others.
        Give(null, new EmojiRewardTemplate(Root) { emoji = emojis[0] });
        var rewards = Get<IRewardSystem>();
        var replacement = Assert.IsType<CosmeticGachaBoxRewardTemplate>(
            rewards.TryCreateReplacementRewardTemplate(new EmojiRewardTemplate(Root) { emoji = emojis[0] }));
        Assert.Equal([emojis[1], emojis[2]], replacement.emotes);
        // No other icon exists, so there is no replacement.
        Assert.Null(rewards.TryCreateReplacementRewardTemplate(new ProfileIconRewardTemplate(Root) { profileIcon = icons[0] }));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_removed_track_skin_is_replaced_only_in_the_genres_that_used_it(bool areTracksEnabled)
    {
        // Selections must be repaired even while the feature is turned off.
        if (!areTracksEnabled) Config.FeatureFlags.TrackSkinsEnabled = null;
        Give(null, [.. skins.Select(skin => new TrackSkinRewardTemplate(Root) { trackSkin = skin })]).Complete();
        var chosen = Get<UserTrackSkins>();
        chosen.Cmd_SetTrackSkinForGenre(Config.SongGenres[0], skins[1]);
        chosen.Cmd_SetTrackSkinForGenre(Config.SongGenres[1], skins[2]);
        // Removes only the second skin, which the first genre uses. The second genre's skin stays
        // in the config.
        skinConfig.LiveOpsTrackSkins = [skins[0], skins[2]];
        StartNextSession();
        // The fallback is turned off to see what is stored for the genre. With it, the global
        // skin, also skins[0], could hide a selection that wasn't repaired.
        Assert.Equal([skins[0], skins[2]], Config.SongGenres.Take(2)
            .Select(genre => Get<UserTrackSkins>().GetSelectedTrackSkinForGenre(genre, fallbackToGlobalSkin: false)));
    }

    [Fact]
    public void A_removed_cosmetic_is_compensated_once()
    {
        Give(
            null, new EmojiRewardTemplate(Root) { emoji = emojis[0] }, new TrackSkinRewardTemplate(Root) { trackSkin = skins[1] },
            new CallingCardRewardTemplate(Root) { callingCard = cards[2] }).Complete();
        // The cosmetics are not only owned but in use, so removing them must also reset the global
        // skin, the genre's skin and the banner.
        Do(new SetGlobalTrackSkin_MorvicAudit(Root) { trackSkin = skins[1] });
        Get<UserTrackSkins>().Cmd_SetTrackSkinForGenre(Config.SongGenres[0], skins[1]);
        Do(new SetCallingCard_MorvicAudit(Root) { callingCard = cards[2] });

        // Takes out exactly the three cosmetics given above and keeps the starting ones.
        Config.Emojis = [emojis[1], emojis[2]];
        skinConfig.LiveOpsTrackSkins = [skins[0], skins[2]];
        cardConfig.CallingCards = [cards[0], cards[1]];
        StartNextSession();
        // One unseen step per removed cosmetic, in this order.
        Assert.Equal(
            [CosmeticType.Emoji, CosmeticType.CallingCard, CosmeticType.TrackSkin],
            Get<UserTransactions>().GetAllUnseenSteps().Cast<CosmeticRemovedTransactionStep>().Select(step => step.CosmeticType));
        // No emoji remains, as none is a starting one. One starting skin and two starting cards
        // are left.
        Assert.Equal((0, 1, 2), (Profile.emojis!.unlockedEmojis_id.Count, Get<UserTrackSkins>()
            .GetTotalOwnedCount(), Get<UserCallingCards>().GetTotalOwnedCount()));
        Assert.Equal(
            (skins[0], skins[0]),
            (Get<UserTrackSkins>().Data.globalSkin, Get<UserTrackSkins>().GetSelectedTrackSkinForGenre(Config.SongGenres[0])));
        Assert.NotNull(Profile.playerVisuals!.callingCard!.template);

        // Card 1 still exists, so there is no removal to claim for it.
        Refuses(ErrorCodes.CosmeticRemoval_TransactionNotFound, Claim(CosmeticType.CallingCard, 1));
        Do(Claim(CosmeticType.Emoji, 1));
        // The replacement is an emoji that is still in the config. The claim is then used up,
        // which is why the same one is refused next.
        Assert.Single(Profile.emojis.unlockedEmojis);
        Refuses(ErrorCodes.CosmeticRemoval_TransactionNotFound, Claim(CosmeticType.Emoji, 1));
        // There is no spare banner left, so the player gets coins.
        Do(Claim(CosmeticType.CallingCard, 3));
        Assert.Equal(7, Get<UserCurrencies>().ActualSoftCurrencyAmount);

        // The ID is that of the removed cosmetic, not of the one to receive.
        ClaimCosmeticRemovalReward_MorvicAudit Claim(CosmeticType type, uint id) => new(Root) { cosmeticType = type, cosmeticId = id };
    }

    [Fact]
    public void Players_can_only_use_cosmetics_that_they_own()
    {
        // Three cases are told apart: an ID that isn't in the config, no skin at all, and a skin
        // that exists but isn't owned.
        Refuses(ErrorCodes.NullObject, new SetCallingCard_MorvicAudit(Root) { callingCard_id = 99 });
        Refuses(ErrorCodes.NullObject, new SetProfileIcon_MorvicAudit(Root) { profileIcon_id = 99 });
        Refuses(ErrorCodes.NullRef, new SetGlobalTrackSkin_MorvicAudit(Root));
        Refuses(ErrorCodes.TrackSkinNotOwned, new SetGlobalTrackSkin_MorvicAudit(Root) { trackSkin = skins[1] });
        var worn = Profile.playerVisuals!.callingCard!.template;
        // A card that isn't owned is not refused like a skin. The command runs, and the worn card
        // stays.
        Do(new SetCallingCard_MorvicAudit(Root) { callingCard = cards[2] });
        Assert.Equal(worn, Profile.playerVisuals.callingCard.template);
        Do(new SetCallingCard_MorvicAudit(Root) { callingCard = cards[1] });
        Assert.Equal(cards[1], Profile.playerVisuals.callingCard.template);
    }

    [Fact]
    public void A_track_skin_is_used_only_for_the_genres_that_it_allows()
    {
        // The skin is allowed only for the second genre. It is stored in all three places, and the
        // next session start resets the first genre and the global skin to the default.
        Get<UserTrackSkins>().Cmd_SetTrackSkinForGenre(Config.SongGenres[0], skins[2]);
        Get<UserTrackSkins>().Cmd_SetTrackSkinForGenre(Config.SongGenres[1], skins[2]);
        Get<UserTrackSkins>().Cmd_SetGlobalTrackSkin(skins[2]);
        StartNextSession();
        Assert.Equal([skins[0], skins[2], skins[0]], Config.SongGenres.Select(
            genre => Get<UserTrackSkins>().GetSelectedTrackSkinForGenre(genre)).Append(Get<UserTrackSkins>().Data.globalSkin));
        // The list depends on the genre, not on ownership: the second skin is in it although the
        // player has never received it.
        Assert.Equal([skins[0], skins[1]], Get<UserTrackSkins>().GetAllTrackSkinsForGenre(Config.SongGenres[0]));
    }

    [Fact]
    public void Customisation_settings_are_saved_in_the_profile()
    {
        // Enabled is left unset and is stored as false. The last command has no Data and must
        // change nothing.
        Do(new SetPlayerCustomisation_MorvicAudit(Root) { Data = new AutoShuffleEnabledCustomisationsAuditData(Root) });
        Do(new SetPlayerCustomisation_MorvicAudit(Root) { Data = new SetAccuracyModeAuditData(Root) { Enabled = true } });
        Do(new SetPlayerCustomisation_MorvicAudit(Root));
        // Reloading makes sure that the values come from the profile and not from the old service.
        Reload();
        var settings = Get<UserPlayerCustomisations>();
        Assert.Equal((false, true, false), (settings.AutoShuffleEnabled, settings.AccuracyModeEnabled, settings.AccuracyTextEnabled));
    }
}
