/*
 * Pairs the support desk's languages with the game's own. ZendeskLanguageTable holds the list, and
 * each ZendeskLocales in it joins one enum value to a LanguageConfig. ZendeskPlayerInfo stands
 * apart, with no link to the table.
 */
namespace Kestrine.Model.App;

public enum ZendeskLanguage : short
{
    Bulgarian = 0,
    Czech = 1,
    Danish = 2,
    Dutch = 3,
    English = 4,
    Finnish = 5,
    French = 6,
    German = 7,
    Greek = 8,
    Hungarian = 9,
    Indonesian = 10,
    Italian = 11,
    Japanese = 12,
    Korean = 13,
    Norwegian = 14,
    Polish = 15,
    Portuguese = 16,
    Romanian = 17,
    Russian = 18,
    Spanish = 19,
    Swedish = 20,
    Turkish = 21,
    Vietnamese = 22,
    SimplifiedChinese = 23,
    TraditionalChinese = 24,
    /// <summary>
    /// This is 25 and not 0, so a value that was never set reads as Bulgarian.
    /// </summary>
    Unknown = 25,
}

[Record]
public partial class ZendeskLanguageTable : TesselItem
{
    [F(3)] public ZendeskLocales[] Locales;
}

[Record]
public partial class ZendeskLocales : TesselItem
{
    [F(1)] public ZendeskLanguage ZendeskLanguage = ZendeskLanguage.English;
    [F(2)] public partial LanguageConfig? GameLocale { get; set; }
}

[Record]
public partial class ZendeskPlayerInfo : TesselItem
{
    /// <summary>
    /// These are numbers throughout, even Username and Device, so none can hold the text itself.
    /// </summary>
    [F(1)] public long Clide;
    [F(2)] public long Username;
    [F(3)] public long Device;
    [F(4)] public long DeviceOS;
    [F(5)] public long AppVersion;
    [F(6)] public long TotalSpend;
    [F(7)] public long TotalSongsUnlocked;
    [F(8)] public long JourneyMilestone;
    [F(9)] public long CampaignVersion;
    [F(10)] public long AccountCreationDate;
    [F(11)] public long Locale;
    [F(12)] public long RecentIAPs;
}
