namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds mistakes that the notation allows. A check sees all content at once, after every reference was found, and reports with
/// <see cref="ContentSet.Error"/>. A new one is added to <see cref="All"/>.
/// </summary>
public abstract class ContentCheck
{
    public static readonly IReadOnlyList<ContentCheck> All =
    [
        new RequirementCheck(),
        new PlayCheck(),
        new EconomyCheck(),
        new ShopCheck(),
        new LinkCheck(),
        new PictureCheck(),
        new EventsCheck(),
        new LanguageCheck(),
        new SoundCheck(),
        new UnusedSettingCheck(),
    ];

    public abstract void Run(ContentSet content);
}
