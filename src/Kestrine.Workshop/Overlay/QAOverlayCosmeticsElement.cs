/*
 * Builds the same block of controls for four kinds of cosmetics. Setup gives AddKind a cheat type
 * and a query for the missing items; AddKind adds the drop-down and the two buttons. After a gift,
 * the query runs again, so that items the player now owns leave the list.
 */
namespace Kestrine.Workshop.Overlay;

/// <summary>Gives calling cards, icons, track skins and emojis that the player doesn't own: a chosen one, or all of a kind.</summary>
public sealed class QAOverlayCosmeticsElement : QAOverlayElement
{
    [Inject] readonly LiveOpsCallingCardsConfig liveOpsCallingCardsConfig = null!;
    [Inject] readonly LiveOpsProfileIconConfig liveOpsProfileIconConfig = null!;
    [Inject] readonly LiveOpsTrackSkinConfig liveOpsTrackSkinConfig = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly UserProfileIcons userProfileIcons = null!;
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly UserEmojis userEmojis = null!;

    protected override void Setup(ToolList controls)
    {
        // The query is passed as a function, not as a result, since each gift changes what it
        // finds.
        AddKind(controls, CheatType.UnlockCallingCard, () => liveOpsCallingCardsConfig.CallingCards
            .Where(item => !userCallingCards.IsCallingCardUnlocked(item)).Select(static item => (item.id, item.idLabel)));
        AddKind(controls, CheatType.UnlockProfileIcon, () => liveOpsProfileIconConfig.LiveOpsProfileIcons
            .Where(item => !userProfileIcons.IsProfileIconUnlocked(item)).Select(static item => (item.id, item.idLabel)));
        AddKind(controls, CheatType.UnlockTrackSkin, () => liveOpsTrackSkinConfig.LiveOpsTrackSkins
            .Where(item => !userTrackSkins.IsTrackSkinUnlocked(item)).Select(static item => (item.id, item.idLabel)));
        AddKind(controls, CheatType.UnlockEmoji, () => gameConfig.Emojis
            .Where(item => !userEmojis.IsEmojiUnlocked(item)).Select(static item => (item.id, item.idLabel)));
    }

    /// <summary>
    /// The array and the drop-down are locals that the buttons capture, so the kinds share no
    /// state. Entry i of the drop-down stands for missing[i], which is why List replaces both
    /// together.
    /// </summary>
    void AddKind(ToolList controls, CheatType cheatType, Func<IEnumerable<(uint Id, string Label)>> findMissing)
    {
        (uint Id, string Label)[] missing = [];
        controls.Status(cheatType.ToString());
        var choice = controls.DropDown([]);
        var row = controls.Row();
        row.Button("Give", () =>
        {
            if (CheckChoice(choice)) Give([missing[choice.Selected]]);
        });
        row.Button("Give all", () =>
        {
            // The selection itself doesn't matter here. The check catches an empty list and tells
            // the user so.
            if (CheckChoice(choice)) Give(missing);
        });
        List();

        void Give((uint Id, string Label)[] items)
        {
            // Runs one cheat per item but rebuilds the list once, after the last: three missing
            // items make three cheats and one query.
            foreach (var item in items) Cheat(cheatType, longValue1: item.Id);
            List();
        }

        void List()
        {
            missing = [.. findMissing()];
            choice.Setup([.. missing.Select(static item => item.Label)]);
        }
    }
}
