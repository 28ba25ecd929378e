/*
 * Tests three kinds of promotion through the commands that claim or show them: reactivation
 * bundles, free song choices and interstitials. Each test puts templates into `Config` and calls
 * `Begin`, then runs commands with `Do`, or with `Refuses` where a certain error code is expected.
 * Time passes where a test sets `Now`, which is how cooldowns are reached. `Reload` comes before
 * the checks that must also hold for a saved profile.
 */
namespace Kestrine.Rules.Tests.Shop;

public class PromotionTests : ShopTest
{
    [Fact]
    public void A_reactivation_bundle_has_a_cooldown_and_a_claim_limit()
    {
        ReactivationBundleTemplate gift = new(Root)
        {
            id = 1, enabled = true, cooldown = TimeSpan.FromDays(7), maxTimesClaimable = 2,
            rewards = [new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 30 }],
        };
        Config.ReactivationBundles = [gift];
        Begin();
        ClaimReactivationBundle_MorvicAudit claim = new(Root) { reactivationBundle = gift };
        Do(claim);
        // One millisecond before the seven days are over, the cooldown must still refuse the
        // claim.
        Now = Now.AddDays(7).AddMilliseconds(-1);
        Refuses(ErrorCodes.ReactivationBundleCantClaim, claim);
        // `Now` isn't set between the refusal and the next success, so the second claim depends on
        // this `Begin`.
        Begin();
        Do(claim);
        // Seventy days are far longer than the cooldown, so only the limit of two claims can cause
        // the last refusal.
        Now = Now.AddDays(70);
        Begin();
        Refuses(ErrorCodes.ReactivationBundleCantClaim, claim);
        // Two claims of 30 were paid, and the refused ones added nothing.
        Assert.Equal(60, Balance(Hard));
    }

    /// <summary>Earlier, a player who chose a song that they already owned used up their free song promotion, but got nothing.</summary>
    [Fact]
    public void Only_one_song_of_a_free_song_promotion_can_be_chosen()
    {
        FreeSongChoicePromoTemplate promo = new(Root) { id = 1, idLabel = "promo", enabled = true, beatmapChoices = [.. Beatmaps.Take(3)] };
        Config.FreeSongChoicePromos = [promo];
        Begin();
        // Song 0 is in the promotion but already owned, and song 5 isn't among the three choices,
        // so they fail with different errors. That song 1 can be chosen afterwards shows that a
        // refusal doesn't use up the promotion.
        Win([Beatmaps[0]]);
        Refuses(ErrorCodes.FreeSongChoicePromo_SongsNotEligible, Choose(0));
        Refuses(ErrorCodes.FreeSongChoicePromo_InvalidBeatmap, Choose(5));
        Do(Choose(1));
        Assert.True(Owns(Beatmaps[1]));
        Reload();
        // Song 2 is a valid choice that the player doesn't own, so the refusal must come from the
        // remembered claim.
        Refuses(ErrorCodes.FreeSongChoicePromo_SongsNotEligible, Choose(2));

        ClaimFreeSongChoicePromo_MorvicAudit Choose(int song) => new(Root) { template = promo, beatmapChoice = Beatmaps[song] };
    }

    /// <summary>
    /// Earlier, if a claimed promotion was removed from the configuration, its claim was forgotten when the player claimed another
    /// promotion.
    /// </summary>
    [Fact]
    public void A_free_song_isnt_given_again_when_its_promotion_returns()
    {
        FreeSongChoicePromoTemplate first = Create(1), second = Create(2);
        Config.FreeSongChoicePromos = [first, second];
        Begin();
        Do(Choose(first, 0));
        // The claim of `second` is made and saved while the configuration doesn't know `first`.
        Config.FreeSongChoicePromos = [second];
        Reload();
        Begin();
        Do(Choose(second, 1));
        Config.FreeSongChoicePromos = [first, second];
        Reload();
        Begin();
        // Songs 0 and 1 were chosen before. Song 2 is still free to choose, so an owned song can't
        // be the reason for this refusal.
        Refuses(ErrorCodes.FreeSongChoicePromo_SongsNotEligible, Choose(first, 2));

        FreeSongChoicePromoTemplate Create(uint id) => new(Root) { id = id, enabled = true, beatmapChoices = [.. Beatmaps.Take(4)] };
        ClaimFreeSongChoicePromo_MorvicAudit Choose(FreeSongChoicePromoTemplate promo, int song) =>
            new(Root) { template = promo, beatmapChoice = Beatmaps[song] };
    }

    [Fact]
    public void A_promotion_is_shown_again_after_its_cooldown_until_its_limit_is_reached()
    {
        PromoInterstitialTemplate promo = new(Root) { id = 1, enabled = true, cooldown = TimeSpan.FromDays(1), maxShowCount = 2 };
        Config.PromoInterstitialTemplates = [promo];
        Config.FeatureFlags.PromoInterstitialsEnabled = new(Root) { matches = [new(Root)] };
        Begin();
        List<int> shownAfter = [];
        // A hundred hours hold more than four cooldowns. Without the limit of two, the list would
        // be 0, 24, 48, 72 and 96.
        for (var hours = 0; hours < 100; hours++)
        {
            if (Get<PromoInterstitialSystem>().ShouldShowPromoInterstitial(promo))
            {
                shownAfter.Add(hours);
                Do(new SetPromoInterstitialSeen_MorvicAudit(Root) { PromoInterstitial = promo });
            }
            Now = Now.AddHours(1);
            Do(new ShopSystemRefresh_MorvicAudit(Root));
        }
        Assert.Equal([0, 24], shownAfter);
    }
}
