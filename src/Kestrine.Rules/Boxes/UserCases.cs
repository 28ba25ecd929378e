namespace Kestrine.Rules.Boxes;

/// <summary>The player's cards. Enough of one kind open its case.</summary>
public sealed class UserCases(MyProfileTO profileTO)
{
    public CasesTO Data { get; } = profileTO.cases ??= new(profileTO.Root);

    /// <summary>How many boxes of cards were filled so far.</summary>
    public int NumCasesOpened => Data.numCasesOpened;

    // empty yet: all of these
    public void OnSessionStarted() { }
    public int GetCardCountForCase(CaseTemplate? caseTemplate) => 0;
    public CaseAndCountTO? GetCardAndCount(CardTemplate? card) => null;
    public int GetCardCountRequiredToOpenCase(CaseTemplate? caseTemplate) => -1;
    public int GetLastSeenCardCountForCase(CaseTemplate? caseTemplate) => 0;
    public int GetLastSeenCardCountRequiredToOpenCase(CaseTemplate? caseTemplate) => -1;
    public void Cmd_CaseDropped(CardPickerTemplate? pickerUsed) { }
}
