/*
 * Execute checks the environment, opens one transaction and hands it to Run, whose switch picks
 * the cheat. The audit's general fields change their meaning from case to case, so each case
 * decides whether a value is an id, an amount or a flag. The work is done by cheat classes,
 * created when needed, or by classes resolved from the container. Only cheats that add steps to
 * the shared transaction have it completed afterwards.
 */
namespace Kestrine.Rules.Cheats;

/// <summary>
/// Runs cheats, with which testers and developers change a profile. The rewards aren't shown to the player, unless the command asks for
/// that.
/// </summary>
sealed class Cheat_MorvicAuditCmd(
    IRewardSystem rewards, UserTransactions transactions, GameConfig gameConfig, MyProfileTO profileTO, IMorvicDiContainer container,
    IMorvicEventDispatcher events)
    : AuditCommand<Cheat_MorvicAudit>
{
    public override MorvicResult Execute(Cheat_MorvicAudit audit)
    {
        // Stands before anything is created or changed, so a refused command leaves the profile as
        // it was.
        if (!MorvicEnvironment.IsDebug) return MorvicResult.CreateFail(ErrorCodes.CheatsNotAllowed, "Cheating not allowed.");
        var transaction = rewards.CreateTransaction(RewardSource.Cheat);
        Run(audit, transaction);
        // Many cheats change the profile directly and add no steps. They succeed here with nothing
        // to complete, as does a cheat value that no case handles.
        if (!transaction.HasTransactionSteps()) return MorvicResult.SuccessfulResult;
        transaction.Complete();
        // Seen steps matter beyond the display: UserStarMilestones reports a venue milestone as
        // claimed only when no unseen unlock step for that venue remains.
        if (!audit.dontMarkTransactionsAsSeen) transactions.MarkAllTransactionStepsSeen(transaction);
        return MorvicResult.SuccessfulResult;
    }

    void Run(Cheat_MorvicAudit audit, Transaction transaction)
    {
        // Read ahead for all cases, though some ignore it and others take their id from value1.
        var id = (uint)audit.longvalue1;
        switch (audit.cheat)
        {
            case CheatType.Currency: GiveCurrency(
                Array.Find(gameConfig.Currencies, currency => currency.id == id), audit.value1, transaction); break;
            case CheatType.SkipTime: New<TimeCheat>().Skip(audit.timestamp, TimeSpan.FromMinutes(audit.value1)); break;
            // Zero in value1 means that songs are unlocked, the reverse of the other flags here.
            // The id is passed on as a plain number.
            case CheatType.SkipTutorial: New<TutorialCheat>().Skip(
                Songs, audit.timestamp, unlockSongs: audit.value1 == 0, audit.value2, (int)id, transaction); break;

            // Here value1 is the number of songs to leave locked: with 3, the first three eligible
            // songs are skipped and the rest unlocked.
            case CheatType.UnlockAllSongs: Songs.UnlockAll(audit.string1, audit.value1); break;
            // No songs are left out here, so value1 is free to serve as a flag: nonzero limits the
            // unlock to songs available in the player's rank.
            case CheatType.UnlockAllSongsOfGenre: Songs.UnlockAll(
                audit.string1, 0, Array.Find(gameConfig.SongGenres, genre => genre.id == id), audit.value1 != 0); break;
            case CheatType.UnlockCurrentRecordBoxSongs: Songs.UnlockInRank(audit.value1); break;
            case CheatType.LockSong: Songs.Lock(id, audit.timestamp); break;
            case CheatType.UnlockSong: Songs.Unlock(id); break;
            // Here value1 is the rank of the grade, and any text in string1 asks for a perfect
            // score.
            case CheatType.CompleteSongWithStars: Songs.Complete(
                id, audit.value1, perfect: !string.IsNullOrEmpty(audit.string1), transaction); break;
            case CheatType.SongScore: Songs.SetScore(audit.value1, audit.value2); break;
            case CheatType.SetBeatmapPlayCount: Songs.SetPlayCount(audit.value1); break;
            case CheatType.SetKeepSongsNotInCampaign: Get<UserDebugData>().Cmd_Cheat_SetKeepSongsNotInCampaign(audit.value1 != 0); break;
            case CheatType.ChangeBaseLocation:
                // Replaces the whole object instead of changing its base location, so nothing else
                // set on the earlier one is kept.
                Get<UserLocalisedCampaigns>().Data.activeLocalisedCampaignData = new(profileTO.Root) { baseLocation = audit.string1 };
                break;
            case CheatType.ChangeLocalisedCampaign:
                Get<UserLocalisedCampaigns>().Cmd_SetActiveLocalisedCampaignData(
                    new(profileTO.Root)
                    {
                        localisedCampaign = Array.Find(gameConfig.LocalisedCampaigns, campaign => campaign.id == audit.string1),
                    });
                break;

            // The guarded case must come first, because the compiler rejects it after the
            // unguarded one. A nonzero value2 is the id of the only song in the box, which goes to
            // the first empty slot. With zero, the id below is the slot's index instead.
            case CheatType.ForceGachaBox when audit.value2 != 0:
                New<BoxCheat>().FillWithBeatmaps((uint)audit.value1, (uint)audit.value2);
                break;
            case CheatType.ForceGachaBox: New<BoxCheat>().Fill((uint)audit.value1, (int)id); break;
            case CheatType.CardCaseForceAmount: Get<UserDebugData>().Cmd_Cheat_SetCardCaseForceAmount(audit.value1); break;
            case CheatType.AddHardGatePassTime:
                HardGatePassRewardTemplate pass = new(profileTO.Root) { duration = new(audit.value1, audit.value2, 0) };
                Get<HardGates>().Cmd_ConsumeHardGatePassReward(pass, rewards.CreateTransaction(RewardSource.Cheat), null);
                break;

            case CheatType.ClearDeeplinkRewards: Get<UserDeeplinkRewards>().Cmd_Cheat_ClearRewards(audit.string1); break;
            case CheatType.SetLiveOpsDeeplinkViewerType: Get<UserDeeplinkRewards>().Cmd_Cheat_SetViewerType(audit.value1); break;
            case CheatType.ClearAppleMusicReward: Get<UserMusicKit>().Cmd_SetSyncRewardGiven(false); break;
            case CheatType.GiveGameHubGiftable:
                // An unknown gift throws, unlike an unknown currency or calling card, which is
                // passed over silently. A gift without rewards gives an empty list.
                var gift = Array.Find(
                    gameConfig.GameHubGiftables, gift => gift.id == id) ?? throw new ArgumentException($"There is no gift {id}");
                Get<ClaimableRewardCmds>().Cmd_RewardRewards(
                    [new(profileTO.Root) { id = "Cheat Giftable", rewards = gift.rewards?.Rewards ?? [] }]);
                break;

            case CheatType.ClearAllPendingIAPState:
                Get<UserShopIAPState>().Cmd_Cheat_ClearAllState();
                Get<UserPurchasingV2>().Cmd_Cheat_ClearAllState();
                break;
            case CheatType.ForceShowLiveOpsBundle:
                Get<UserLiveOpsBundlesProfile>().Cmd_RunSetForcedShownCheatAudit(audit);
                // Must follow the change above, so that bundles cached before it aren't used any
                // longer.
                Get<LiveOpsBundlesSystem>().InvalidateCache();
                break;
            case CheatType.CompleteBonusCards: Get<UserVideoAds>().Cmd_SetHasSeenBonusCardsReward(); break;
            case CheatType.ForceVideoAdsProfile:
                Get<UserDebugData>().Cmd_Cheat_SetAdProfileOverride(audit.string1);
                // Runs after the override is stored, so that the update can take it into account.
                Get<VideoAdsProfileSystem>().Cmd_UpdateVideoAdsProfileIfNecessary();
                break;

            case CheatType.LeaderboardEvent_SetScore: Get<LiveOpsEventHandlers>().Cmd_Cheat_SetScore(audit.value1); break;
            case CheatType.LeaderboardEvent_SetSkill:
                Get<SkillRatingCalculator>().Cmd_Cheat_SetSongLeaderboardEventSkillRatingOverride(audit.value1, audit.value2);
                break;
            case CheatType.SetNextSpinAsGrandPrize: Get<LiveOpsEventHandlers>().Cmd_Cheat_SetNextSpinAsGrandPrize(); break;
            case CheatType.ClearTotaliserSongs: Get<LiveOpsEventHandlers>().Cmd_Cheat_ClearTotaliserSongs(); break;

            case CheatType.ClearOwnedTrackSkins: Get<UserTrackSkins>().ClearOwnedTrackSkins(); break;
            case CheatType.UnlockTrackSkin: Get<UserTrackSkins>().Cmd_AddUnlockedTrackSkin(Find<LiveOpsTrackSkinTemplate>(id)); break;
            case CheatType.UnlockProfileIcon:
                Get<UserProfileIcons>().Cmd_AddUnlockedProfileIcon(Find<LiveOpsProfileIconTemplate>(id));
                break;
            case CheatType.UnlockEmoji: Get<UserEmojis>().Cmd_AddUnlockedEmoji(Find<EmojiTemplate>(id)); break;
            case CheatType.UnlockCallingCard:
                // The card is unlocked through the shared transaction, so any step it adds is
                // completed and marked by Execute.
                if (Find<CallingCardTemplate>(id) is { } card)
                    Get<CallingCardSystem>().Cmd_UnlockCallingCard(card, transaction, null, RewardSource.Cheat);
                break;
            case CheatType.SetNameUidNeedsSync: profileTO.nameUidNeedsSync = true; break;
        }
    }

    /// <summary>
    /// Creates a new object at each access. That is harmless, since SongCheats holds no state of
    /// its own between calls.
    /// </summary>
    SongCheats Songs => New<SongCheats>();

    void GiveCurrency(CurrencyDefinition? currency, int amount, Transaction transaction)
    {
        if (currency == null || amount == 0) return;
        // Stars are counted from the grades of songs, so they are raised there instead of being
        // added as a reward. A negative amount does nothing for stars, because GiveStars loops
        // only while the amount is positive. For other currencies it is passed on to the reward
        // system.
        if (currency == gameConfig.CommonCurrencies.StarsCurrency)
            Songs.GiveStars(amount, transaction);
        else
            rewards.AddRewardFromTemplate(
                new CurrencyRewardTemplate(profileTO.Root) { Currency = currency, Amount = amount }, transaction, null,
                RewardSystemOptions.Create(true, false));
        // Coins also fill the box slots, whose displays must be refreshed.
        events.Dispatch(new RefreshCampaignGachaBoxVisuals());
    }

    T? Find<T>(uint id) where T : class, IRow<T, uint> => T.Find(profileTO, id);
    T Get<T>() where T : class => container.Resolve<T>();
    /// <summary>
    /// Builds a new object whose constructor parameters come from the container, as the cheat
    /// classes need.
    /// </summary>
    T New<T>() where T : class => container.CreateInstance<T>();
}
