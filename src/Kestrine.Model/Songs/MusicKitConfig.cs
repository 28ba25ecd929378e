/*
 * Links songs to an external catalogue in steps: SongTemplate.MusicKitData leads to a
 * SongDataTemplate, whose entries pair a catalogue id with storefronts.
 */
namespace Kestrine.Model.Songs;

/// <summary>The songs that can be found in an external music catalogue.</summary>
[Database]
public partial class MusicKitConfig : TesselDatabase
{
    [Table(1)] public SongDataTemplate[] SongData;
    [Table(2)] public StorefrontTemplate[] Storefronts;
    [F(1000)] public string version;
}

[Record]
public partial class SongDataTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(3)] public StorefrontSongDataTemplate[] storefrontData;
}

[Record]
public partial class StorefrontSongDataTemplate : TesselItem
{
    /// <summary>
    /// Belongs to the storefronts listed beside it, so one song can have a different id in another
    /// storefront.
    /// </summary>
    [F(2)] public string musicKitSongId;
    [F(3)] public partial StorefrontTemplate[] storefronts { get; set; }
}

[Record]
public partial class StorefrontTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
}
