/*
 * Mirrors the JSON of the music service's web API as plain objects, and derives from them a few
 * values such as names, ids and track lists. Response holds one page of items and also nests: a
 * playlist holds a Response of tracks, and a track may hold one of catalogue songs. The derived
 * values are computed from the fields on each call and marked JsonIgnore, so they stay out of the
 * JSON. The data is in public fields, which System.Text.Json handles only if the options or
 * attributes include them.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kestrine.Screens.MusicKit;

// Data of the service's web API. Fields have the API's names, and keep their default if they are missing.

public sealed class Response<T>
{
    /// <summary>
    /// Both the list and its entries can be null, so readers have to check each entry.
    /// </summary>
    public List<T?>? data;
    /// <summary>Path of the list's next page. Null or empty on the last one.</summary>
    public string? next;
    /// <summary>
    /// The converter is set on this field rather than on Error, so that it can itself read and
    /// write an Error without calling itself endlessly.
    /// </summary>
    [JsonConverter(typeof(FirstErrorConverter))] public Error? errors;
    public ReponseData? meta;
    /// <summary>The complete text of the response.</summary>
    [JsonIgnore] public string? jsonResult;

    public sealed class ReponseData { public int total; }
}

public sealed class Error
{
    public string? code, details, id;
    public Source? source;
    public string? status, title;

    public sealed class Source { public string? parameter; }
}

/// <summary>Reads the error of a response. If the response contains a list of errors, reads the first.</summary>
sealed class FirstErrorConverter : JsonConverter<Error>
{
    public override Error? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        // ParseValue moves the reader to the end of the value, as a converter must. The document
        // uses pooled memory, so it is disposed once the error has been copied out.
        using var json = JsonDocument.ParseValue(ref reader);
        var error = json.RootElement;
        // An empty list gives a default element of kind Undefined, which becomes null below. With
        // two errors, the second is dropped.
        if (error.ValueKind == JsonValueKind.Array) error = error.EnumerateArray().FirstOrDefault();
        // A string, number or other unexpected kind also gives null instead of an exception, so
        // the rest of the response can still be read.
        return error.ValueKind == JsonValueKind.Object ? error.Deserialize<Error>(options) : null;
    }

    /// <summary>
    /// Writes a single object, not a list. Read accepts that form too.
    /// </summary>
    public override void Write(Utf8JsonWriter writer, Error value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value, options);
}

/// <summary>The part of the catalogue that is available in a country.</summary>
public sealed class Storefront
{
    public string? href, id, type;
    public StorefrontAttributes? attributes;

    [JsonIgnore] public string Name => attributes?.name is { Length: > 0 } name ? name : "Unknown Name";

    public override string ToString() =>
        $"[ StoreFront id:{id} type:{type} "
        + $"{(attributes == null ? "No Attributes" : "defaultLanguageTag:" + attributes.defaultLanguageTag)} href:{href} ]";

    public sealed class StorefrontAttributes
    {
        public string? defaultLanguageTag, name;
        public List<string>? supportedLanguageTags;
    }
}

/// <summary>A playlist in the player's own library.</summary>
public sealed class Playlist
{
    public string? id, type, href;
    public Attributes? attributes;
    public PlaylistRelationships? relationships;

    /// <summary>
    /// Empty without attributes, but null if there are attributes without a name.
    /// </summary>
    [JsonIgnore] public string? Name => attributes == null ? "" : attributes.name;
    /// <summary>
    /// Returns the stored list itself, so changes to it change the playlist. Without one, each call
    /// returns a new empty list, and anything added to that is lost.
    /// </summary>
    [JsonIgnore] public List<Track?> Tracks => relationships?.tracks?.data ?? [];
    /// <summary>
    /// Null entries count too.
    /// </summary>
    [JsonIgnore] public int TrackCount => Tracks.Count;

    public override string ToString()
    {
        var text = $"[ Playlist id:{id} type:{type} {(attributes == null ? "No Attributes" : "name:" + attributes.name)} href:{href} "
            + $"tracks:{TrackCount} ]";
        // Null tracks are left out but keep their number: a track, a null and a track are listed
        // as 0 and 2.
        var lines = Tracks.Select(static (track, i) => track == null ? null : $"Track {i} - {track.Name} : {track.ArtistName}");
        return TrackCount == 0 ? text : text + "\n" + string.Join('\n', lines.OfType<string>());
    }

    public sealed class Attributes
    {
        public bool hasCatalog;
        public PlayParams? playParams;
        public string? dateAdded;
        public bool canEdit;
        public string? name;
    }

    public sealed class PlayParams
    {
        public string? id, kind;
        public bool isLibrary;
    }

    public sealed class PlaylistRelationships { public Response<Track>? tracks; }
}

/// <summary>A song in the player's own library.</summary>
public sealed class Track
{
    public string? id, type, href;
    public Attributes? attributes;
    /// <summary>
    /// Fallback for CatalogId and ISRC when the attributes lack them. CatalogId takes the first
    /// song that has an id, while ISRC looks at the first song only.
    /// </summary>
    public TrackRelationships? relationships;

    [JsonIgnore] public string Name => attributes?.name ?? "";
    [JsonIgnore] public string ArtistName => attributes?.artistName ?? "";

    /// <summary>Id of the same song in the catalogue. Empty if unknown.</summary>
    [JsonIgnore] public string CatalogId => attributes?.playParams?.catalogId is { Length: > 0 } known ? known
        : relationships?.catalog?.data?.Find(static song => !string.IsNullOrEmpty(song?.id))?.id ?? "";

    /// <summary>The recording's international code. Empty if unknown.</summary>
    [JsonIgnore] public string ISRC => attributes?.isrc is { Length: > 0 } own ? own
        : relationships?.catalog?.data is [{ attributes.isrc: { } known }, ..] ? known : "";

    public sealed class Attributes
    {
        public Artwork? artwork;
        public string? artistName;
        public int discNumber;
        public List<string>? genreNames;
        public long durationInMillis;
        public string? releaseDate, name;
        public bool hasLyrics;
        public string? albumName;
        public PlayParams? playParams;
        public int trackNumber;
        public string? isrc;
    }

    public sealed class PlayParams
    {
        public string? id, kind;
        public bool isLibrary, reporting;
        public string? catalogId;
    }

    public sealed class TrackRelationships { public Response<Song>? catalog; }
}

/// <summary>A song of the catalogue.</summary>
public sealed class Song
{
    public string? id, type, href;
    public Attributes? attributes;
    public Relationships? relationships;

    /// <summary>
    /// A separate type from Track.Attributes despite the shared name, so values have to be copied
    /// field by field.
    /// </summary>
    public sealed class Attributes
    {
        public Artwork? artwork;
        public string? albumName, artistName, composerName;
        public int discNumber;
        public long durationInMillis;
        public List<string>? genreNames;
        public string? isrc, name, releaseDate;
        public int trackNumber;
        public string? url;
        public PlayParams? playParams;
        public List<Preview>? previews;
    }

    public sealed class PlayParams { public string? id, kind; }

    public sealed class Preview { public string? url; }

    public sealed class Relationships { public Response<Resource>? albums, artists; }

    public sealed class Resource { public string? href, id, type; }
}

/// <summary>
/// Used by both tracks and songs. Width and height are 0 if missing, so check them before dividing.
/// </summary>
public sealed class Artwork
{
    public string? bgColor;
    public int height;
    public string? textColor1, textColor2, textColor3, textColor4, url;
    public int width;
}

public sealed class LibraryPlaylistCreationRequest
{
    public Attributes? attributes;

    public sealed class Attributes { public string? description, name; }
}

/// <summary>
/// Null fields are written as JSON nulls unless the serializer's options leave them out.
/// </summary>
public sealed class LibraryPlaylistTracksRequest { public List<LibraryPlaylistRequestTrack>? data; }

public sealed class LibraryPlaylistRequestTrack { public string? id, type; }
