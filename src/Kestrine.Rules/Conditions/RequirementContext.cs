/*
 * Carries the question and the answer of one evaluation between Requirements and the handles.
 * Requirements resets a pooled context, sets its options and passes it to one handle after another
 * until ResultFailed is set. The results have to be read before the context goes back to the pool.
 */
namespace Kestrine.Rules.Conditions;

/// <summary>One evaluation of a condition, and its result.</summary>
public sealed class RequirementContext
{
    public RequirementTemplate? Requirement { get; private set; }
    /// <summary>Whether the caller wants to know why the condition isn't met.</summary>
    public bool StringRequested { get; set; }
    /// <summary>The time for which the condition is evaluated. Null for the current time.</summary>
    public DateTime? TimeToUse { get; set; }
    public bool ResultFailed { get; private set; }
    public string? ResultString { get; private set; }
    public RequirementItem? FailedItem { get; private set; }
    public bool RequiresFailString => StringRequested && string.IsNullOrEmpty(ResultString);

    /// <summary>
    /// Clears whatever a former use left behind. StringRequested and TimeToUse must be set after
    /// this call, or they are lost.
    /// </summary>
    public void ResetFor(RequirementTemplate? template)
    {
        Requirement = template;
        StringRequested = false;
        ResultFailed = false;
        TimeToUse = null;
        ResultString = null;
        FailedItem = null;
    }

    public void MarkFailed(RequirementItem item)
    {
        // The first failed item is kept; a further one is only logged.
        if (ResultFailed) Logger.Error(ErrorCodes.Requirements, "Mark failed is set multiple times", Requirement?.id, "by", item);
        else FailedItem = item;
        ResultFailed = true;
        if (RequiresFailString) ResultString = item.failTextOverride;
    }

    public void MarkFailed(RequirementItem item, string text)
    {
        MarkFailed(item);
        // A failTextOverride that was stored by the call above wins over this text.
        if (string.IsNullOrEmpty(ResultString)) ResultString = text;
    }

    public void SetFailedString(string text)
    {
        if (!StringRequested) Logger.Error(ErrorCodes.Requirements, "Setting result string where it is not requested by context");
        ResultString = text;
        ResultFailed = true;
    }

    /// <summary>
    /// Clears only the flag: FailedItem and ResultString keep their values.
    /// </summary>
    public void UnsetResult() => ResultFailed = false;
}
