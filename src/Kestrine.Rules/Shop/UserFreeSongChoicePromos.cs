/*
 * Decides which free-song promotion a player can take, and carries out the claim.
 * UserFreeSongChoicePromos answers from the stored claims, the player's songs and the
 * configuration. When a claim arrives, the audit command asks it again, grants the chosen song
 * through a reward transaction and then records the claim in the profile, which changes the next
 * answer of FindNextEligiblePromoToClaim. Requirements and song eligibility are separate checks,
 * and a claim has to pass both.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Promotions in which the player can choose one of several songs for free. Each can be claimed only once.</summary>
public sealed class UserFreeSongChoicePromos(
    MyProfileTO profileTO, Requirements requirements, UserBeatmaps userBeatmaps, GameConfig gameConfig)
{
    /// <summary>
    /// If the profile has no record yet, a new one is also stored in the profile, so that claims
    /// added here become part of it.
    /// </summary>
    public PlayerFreeSongChoicePromosData Data { get; } = profileTO.freeSongChoicePromos ??= new(profileTO.Root);
    public bool FeatureEnabled => true;

    public bool IsPromoRequirementsMet(FreeSongChoicePromoTemplate? template) =>
        template is { enabled: true } && requirements.IsRequirementsMet(template.requirements);
    public bool IsPromoClaimed(FreeSongChoicePromoTemplate? template) => template != null && Data.claimedPromos_id.Contains(template.id);
    /// <summary>
    /// Null choices are skipped. With an owned song, a null and a song that isn't owned, the last
    /// one makes this true; with only the first two it is false.
    /// </summary>
    public bool HasAnyUnownedSong(FreeSongChoicePromoTemplate template) =>
        template.beatmapChoices.Any(beatmap => beatmap != null && !userBeatmaps.IsOwned(beatmap));
    public bool IsPromoSongsEligible(FreeSongChoicePromoTemplate? template) =>
        template is { enabled: true } && !IsPromoClaimed(template) && HasAnyUnownedSong(template);

    /// <summary>
    /// The first match wins, so the order in the configuration sets the priority. Null if no
    /// promotion qualifies.
    /// </summary>
    public FreeSongChoicePromoTemplate? FindNextEligiblePromoToClaim() =>
        Array.Find(gameConfig.FreeSongChoicePromos, template => IsPromoSongsEligible(template) && IsPromoRequirementsMet(template));

    /// <summary>
    /// Doesn't test for an earlier claim. The command does so through IsPromoSongsEligible before
    /// it calls this.
    /// </summary>
    public void Cmd_SetPromoClaimed(FreeSongChoicePromoTemplate? template)
    {
        if (template == null) return;
        Data.claimedPromos.Add(template);
        // Adds the id to the stored ids. Setting the whole list instead would remove promotions that aren't configured at present, and the
        // player could claim them again when they return.
        Data.claimedPromos_id.Add(template.id);
    }
}

sealed class ClaimFreeSongChoicePromo_MorvicAuditCmd(UserFreeSongChoicePromos promos, UserBeatmaps userBeatmaps, IRewardSystem rewardSystem)
    : AuditCommand<ClaimFreeSongChoicePromo_MorvicAudit>
{
    public override MorvicResult Execute(ClaimFreeSongChoicePromo_MorvicAudit audit)
    {
        if (audit.template is not { } promo) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.template is null.");
        if (audit.beatmapChoice is not { } beatmap) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.beatmapChoice is null.");
        if (!promos.IsPromoRequirementsMet(promo))
            return MorvicResult.CreateFail(ErrorCodes.FreeSongChoicePromo_RequirementsNotMet, "Promo RequirementsNotMet: " + promo.idLabel);
        // A song that the player already owns would give nothing, but the promotion would count as claimed.
        if (!promos.IsPromoSongsEligible(promo) || userBeatmaps.IsOwned(beatmap))
            return MorvicResult.CreateFail(ErrorCodes.FreeSongChoicePromo_SongsNotEligible, "Promo SongsNotEligible: " + promo.idLabel);
        // Eligibility only shows that some choice isn't owned yet. The song in the request must
        // also be one of this promotion's choices, or any song could be claimed.
        if (!promo.beatmapChoices.Contains(beatmap))
            return MorvicResult.CreateFail(ErrorCodes.FreeSongChoicePromo_InvalidBeatmap,
                $"Beatmap is not part of the promo {promo.idLabel} > {beatmap.idLabel}");

        var transaction = rewardSystem.CreateTransaction(RewardSource.FreeSongChoicePromoReward);
        transaction.Analytics_RewardSourceString = string.IsNullOrEmpty(promo.analyticsSource) ? "FreeSongChoicePromo_" + promo.idLabel
            : promo.analyticsSource;
        FeaturedSongTransactionStep chosen = new([beatmap]);
        transaction.AddStep(chosen, null, transaction.Source);
        rewardSystem.AddRewardFromTemplate(new BeatmapRewardTemplate(promo.Root) { Beatmap = beatmap }, transaction, chosen);

        // Comes before the claim is recorded, so an exception here leaves the promotion unclaimed.
        transaction.Complete();
        promos.Cmd_SetPromoClaimed(promo);
        return MorvicResult.SuccessfulResult;
    }
}
