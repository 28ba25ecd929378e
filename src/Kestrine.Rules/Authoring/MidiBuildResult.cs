namespace Kestrine.Rules.Authoring;

/// <summary>The errors in a note track that its author must correct.</summary>
public sealed class MidiBuildResult
{
    public List<string>? Errors { get; set; }
    /// <summary>The line of the record at which parsing failed, if it did.</summary>
    public int Line { get; set; } = 1;
    public int ErrorLength => Errors?.Count ?? 0;
    public bool Success => ErrorLength == 0;

    public void AddError(string error) => (Errors ??= []).Add(error);
    public string GetErrors() => Errors == null ? "" : string.Join('\n', Errors);
}
