namespace Kestrine.Rules.Cosmetics;

/// <summary>The banners that the player owns.</summary>
public sealed class UserCallingCards(MyProfileTO profileTO)
{
    public CallingCardsTO Data { get; } = profileTO.callingCards ??= new(profileTO.Root);

    public IEnumerable<CallingCardTO> UnlockedCallingCards => Data.unlockedCallingCards.Where(card => card.template != null);

    // empty yet
    public void Cmd_AddUnlockedCallingCard(CallingCardTemplate? template) { }
    public void Cmd_SetCallingCardSeasonLevel(CallingCardTemplate template, int seasonLevel) { }
    public bool IsCallingCardUnlocked(CallingCardTemplate? template) => false;
    public int FindUnlockedIndex(CallingCardTemplate? template) => -1;
    public CallingCardTO? GetCallingCardTO(CallingCardTemplate? template) => null;
    public bool DoesCallingCardExist(uint id) => true;
    public bool ResolveCallingCardRemoval() => false;
    public int GetTotalOwnedCount() => Data.unlockedCallingCards.Count;
    public int HashCode() => 0;
}
