namespace Kestrine.Rules.Boxes;

/// <summary>Which songs each case can still give, and so whether cards for it may still be dropped.</summary>
public sealed class CasesSystem
{
    public enum CaseStateUI { CanAdd = 0, AllSongsOwned = 1, SongsNotAvailableYet = 2, ErrorInvalid = 3 }

    // empty yet: all of these
    public void OnSessionStarted() { }
    public CaseStateUI GetCaseStateForUI(CaseTemplate? caseTemplate) => CaseStateUI.ErrorInvalid;
    public bool CanGetMoreCasesOfType(CaseTemplate? caseTemplate) => false;
    public bool CanGetMoreCardsOfType(CardTemplate? cardTemplate) => false;
    public CaseTemplate? GetCaseForCard(CardTemplate? card) => null;
    public bool WillUnlockCaseAfterAddingCardCount(CardTemplate? cardTemplate, int amountToAdd) => false;
    public void Cmd_SongUnlocked() { }
    public void Cmd_NewStarMilestoneUnlocked() { }
    public void Cmd_CampaignGachaBoxFilled() { }
    public void Cmd_RefreshAfterSongAllocation() { }
    public void Cmd_NewDeluxeSongsAdded() { }
    public void ClearCaches() { }
    public void ClearCacheIfRequiredToView(CaseTemplate? caseTemplate) { }
}
