/*
 * Describes campaigns that differ by country. The settings hold the default mapping, and a mapping
 * leads from its id to one current campaign and to an array of deprecated ones. A record box
 * consists of an info record and its songs.
 */
namespace Kestrine.Model.Campaign;

[Record]
public partial class LocalisedCampaignTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(7)] public string description;
    [F(14)] public bool archived;
    [F(20)] public SongWeightingScore[] songWeightingTags;
}

[Record]
public partial class LocalisedCampaignMapping : TesselItem
{
    [F(1, Always)] public string id;
    [F(4)] public partial LocalisedCampaignTemplate? Campaign { get; set; }
    [F(5)] public partial LocalisedCampaignTemplate[] DepricatedCampaigns { get; set; }
}

[Record]
public partial class LocalisedCampaignSettings : TesselItem
{
    /// <summary>The campaign for players whose country is unknown or has no campaign of its own.</summary>
    [F(1)] public partial LocalisedCampaignMapping? DefaultCampaignMapping { get; set; }
}

[Record]
public partial class LocalisedCampaignRecordBoxInfoTemplate : TesselItem
{
    /// <summary>
    /// VenueTemplate.recordBoxUnlocked refers to this record, which has an id and a label but no
    /// songs. The songs are in LocalisedCampaignRecordBoxTemplate.
    /// </summary>
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class LocalisedCampaignRecordBoxTemplate : TesselItem
{
    [F(1)] public partial LocalisedCampaignRecordBoxInfoTemplate? Info { get; set; }
    [F(2)] public partial BeatmapTemplate[] Songs { get; set; }
}
