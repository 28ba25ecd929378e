namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds mistakes that the notation allows. A check sees all content at once, after every reference was found, and reports with <see
/// cref="ContentSet.Error"/>. New checks have to be added to <see cref="All"/>.
/// </summary>
public abstract class ContentCheck
{
    public static readonly IReadOnlyList<ContentCheck> All =
    [
        new MissingFieldCheck(),
        new RequirementCheck(),
        new LessonCheck(),
        new NewsCheck(),
        new PlayCheck(),
        new EconomyCheck(),
        new ShopCheck(),
        new LinkCheck(),
        new PictureCheck(),
        new CosmeticsCheck(),
        new EventsCheck(),
        new LanguageCheck(),
        new TemplateCheck(),
        new SoundCheck(),
        new UnusedSettingCheck(),
    ];

    /// <summary>
    /// Runs all checks, so that authors see all mistakes at once. If some content couldn't be read, mistakes that only follow from that are
    /// left out.
    /// </summary>
    public static void RunAll(ContentSet content)
    {
        if (content.LacksFiles) return;
        var unread = content.Findings.Count;
        foreach (var check in All)
            try
            {
                check.Run(content);
            }
            // The check failed because of content that couldn't be read. It runs again when that has been corrected.
            catch (Exception) when (content.Findings.Take(unread).Any(static finding => finding.IsError)) { }
    }

    public abstract void Run(ContentSet content);
}
