/*
 * Finds the line of text for a transaction step, and reads the reward template that a step may
 * carry. GetGenericString tries its cases in order, and a null step matches none of them and ends
 * as an empty string. Its case for the hard gate pass relies on TryGetBasicRewardTemplate, which
 * accepts any step, even null.
 */
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Rewards;

/// <summary>Extensions for the steps of transactions.</summary>
public static class TransactionExtensions
{
    /// <summary>Returns a line that says what the player got, or what has happened. Empty if the step needs no explanation.</summary>
    public static string GetGenericString(this TransactionStep? step, GameConfig gameConfig) => step switch
    {
        SongRemovedTransactionStep => Say("dialog-song-removed"),
        SongsDisabledTransactionStep => Say("dialog-song-disabled"),
        SongsReenabledTransactionStep => Say("dialog-song-reenabled"),
        CosmeticRemovedTransactionStep => Say("dialog-cosmetic-removed"),
        RewardGiftedTransactionStep gift => gift.Message ?? Say("dialog-gift-received"),
        SongAddedTransactionStep { Beatmap.Song: { } song } =>
            TamberLang.GetTranslator("dialog-gift-received-song").Bind("song", song.SongTitleLoc).ToString(),
        _ when step.TryGetBasicRewardTemplate<HardGatePassRewardTemplate>() is { } pass => !Lang.HasTran("dialog-gift-backstagepass")
            ? Say("dialog-gift-received")
            : TamberLang.GetTranslator("dialog-gift-backstagepass")
                .Bind("time", TimeElement.GenerateTextForTimeSpan(pass.duration).ToString()).ToString(),
        GachaBoxTransactionStep { GachaBox: { } box } => box.GetBoxName(gameConfig).ToString(),
        SeasonPremiumPassUnlockTransansactionStep => Say("dialog-gift-received-season-premium-pass"),
        _ => "",
    };

    /// <summary>
    /// Only for texts without placeholders, since nothing is bound before the text is made.
    /// </summary>
    static string Say(string textId) => TamberLang.GetTranslator(textId).ToString();

    /// <summary>
    /// Both casts give null instead of failing, so null can mean no step, another kind of step, or
    /// a template of another type. A step with a currency reward gives null for
    /// HardGatePassRewardTemplate.
    /// </summary>
    public static T? TryGetBasicRewardTemplate<T>(this TransactionStep? step) where T : BaseRewardTemplate =>
        (step as BasicRewardTransactionStep)?.RewardTemplate as T;

    public static bool IsHardGatePassStep(this TransactionStep? step) =>
        step.TryGetBasicRewardTemplate<HardGatePassRewardTemplate>() != null;
}
