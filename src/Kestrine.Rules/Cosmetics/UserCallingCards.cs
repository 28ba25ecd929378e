/*
 * Manages the owned calling cards in the profile, with a season level stored on each. Lookups go
 * by template id through FindUnlockedIndex, which the ownership test and the card getter share.
 * The worn card is held in UserPlayerVisuals, so level changes and removals deal with it as well
 * as with the owned list.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>The banners that the player owns.</summary>
public sealed class UserCallingCards(MyProfileTO profileTO)
{
    [Inject] readonly LiveOpsCallingCardsConfig config = null!;
    [Inject] readonly UserPlayerVisuals visuals = null!;
    [Inject] readonly CallingCardSystem callingCardSystem = null!;
    [Inject] readonly CosmeticRemovalSystem removals = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// Creates the stored data on first use and attaches it to the profile, so later writes to Data
    /// reach the profile.
    /// </summary>
    public CallingCardsTO Data { get; } = profileTO.callingCards ??= new(profileTO.Root);

    /// <summary>The player's banners, without those that have left the game.</summary>
    public List<CallingCardTO> UnlockedCallingCards => Data.unlockedCallingCards.FindAll(card => card.template != null);

    public static RoosterQuery GetNewRoosterQueryFor(CallingCardTemplate template) =>
        new(UserRoosters.CallingCards_Prefix + template.id, false);
    public static RoosterQuery GetAnyNewRoosterWildcardQuery() => new(UserRoosters.CallingCards_Prefix, true);

    /// <summary>
    /// Counts cards whose template is gone too, so it can exceed the length of
    /// UnlockedCallingCards.
    /// </summary>
    public int GetTotalOwnedCount() => Data.unlockedCallingCards.Count;
    /// <summary>
    /// The index is into Data.unlockedCallingCards, not the filtered UnlockedCallingCards. Null
    /// gives -1, which callers read as not owned.
    /// </summary>
    public int FindUnlockedIndex(CallingCardTemplate? template) =>
        template == null ? -1 : Data.unlockedCallingCards.FindIndex(card => card.template_id == template.id);
    public bool IsCallingCardUnlocked(CallingCardTemplate? template) => FindUnlockedIndex(template) >= 0;
    public CallingCardTO? GetCallingCardTO(CallingCardTemplate? template) =>
        FindUnlockedIndex(template) is var index and >= 0 ? Data.unlockedCallingCards[index] : null;
    public bool DoesCallingCardExist(uint id) => config.GetCallingCardById(id) != null;

    /// <summary>
    /// Combines the owned ids, their season levels and the worn card's id, so the hash takes in
    /// both ownership and selection.
    /// </summary>
    public int HashCode()
    {
        HashBuilder hash = new();
        hash.AddUintNullableList(Data.unlockedCallingCards.Select(card => card.template_id));
        hash.AddIntList(Data.unlockedCallingCards.Select(card => card.seasonLevel));
        return hash.AddUintNullable(visuals.CallingCard?.template_id);
    }

    public void Cmd_AddUnlockedCallingCard(CallingCardTemplate? template)
    {
        if (template != null && !IsCallingCardUnlocked(template)) Data.unlockedCallingCards.Add(new(Data.Root) { template = template });
    }

    public void Cmd_SetCallingCardSeasonLevel(CallingCardTemplate template, int seasonLevel)
    {
        // Does nothing for a card that doesn't show a level or isn't owned.
        if (!template.showsSeasonLevel || GetCallingCardTO(template) is not { } owned) return;
        owned.seasonLevel = seasonLevel;
        // The worn card carries a level of its own, so it is updated too. The event is dispatched
        // only when the changed card is the worn one.
        if (visuals.CallingCard is not { } worn || worn.template_id != template.id) return;
        worn.seasonLevel = seasonLevel;
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    /// <summary>Removes banners that have left the game.</summary>
    public bool ResolveCallingCardRemoval()
    {
        // Tests the stored id against the config, and keeps entries that have no id.
        var removed = Data.unlockedCallingCards.FindAll(card => card.template_id is { } id && !DoesCallingCardExist(id));
        // Walks a separate list, so removing from the owned list doesn't disturb the loop. Later
        // entries go first.
        foreach (var card in Enumerable.Reverse(removed))
        {
            events.Dispatch(new CallingCardRemovedEvent(card.template_id!.Value));
            Data.unlockedCallingCards.Remove(card);
            // Runs after the removal, so that this card is no longer in the owned list when a
            // replacement is picked.
            if (visuals.CallingCard == null) callingCardSystem.Cmd_AssignRandomUnlockedCallingCard();
            removals.Cmd_NoteRemoval("Calling card", CosmeticType.CallingCard, card.template_id.Value);
        }
        return removed.Count > 0;
    }
}
