using System.Globalization;
using Vantor.Sound;

namespace Kestrine.Baker;

/// <summary>
/// For each genre, creates a card, a case that such cards fill, and the box that opens when the case is full, with a song of the genre.
/// Authors needn't write these rows, since they are all alike.
/// </summary>
static class GenreCards
{
    /// <summary>Lower ids are for rows that authors write.</summary>
    const uint FirstId = 1000;

    static readonly int cream = ColourUtils.ToInt(Vantor.Color.FromRgba(0xFFF4E6FF));
    static readonly int[] cardsForSong = [6, 10, 15, 20, 25];

    public static void Add(ContentSet content, RecordReader reader)
    {
        foreach (var genre in content.Game.SongGenres)
        {
            if (genre.GenreTag is not { } tag) continue;
            if (uint.TryParse(genre.colour, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out _))
                Add(content, reader, genre, tag);
            else
                content.Error(genre, $"{genre.idLabel} needs its colour, like FF6B5E");
        }
    }

    static void Add(ContentSet content, RecordReader reader, SongGenreTemplate genre, SongTag tag)
    {
        var game = content.Game;
        CardTemplate card = new(content.Root)
        {
            id = FirstId + genre.id, idLabel = genre.idLabel, songTag = tag, texture_id = OrElse(genre.icon_id, "icons/note"),
            cardColor = genre.colour, rimColor = "FFF4E6", iconColor = "120B2E",
            FlockSpawnAudio_id = SoundId.Of("CardThrown"), FlockBankAudio_id = SoundId.Of("Card"),
        };
        game.Cards = [.. game.Cards, card];
        AddRow(card, genre);

        GachaBoxVisual crate = new(content.Root)
        {
            id = FirstId + genre.id, idLabel = genre.idLabel,
            OpeningVisual = new(content.Root)
            {
                asset = game.GachaBoxVisualAssets.FirstOrDefault(), Tint1 = unchecked(
                    (int)(Convert.ToUInt32(genre.colour, 16) << 8 | 0xFF)), Tint2 = cream, DecalTint = cream,
                Metalness = -1, Smoothness = -1, SSSLevel = -1,
                Decal = new VantorAssetImageAsset(content.Root) { TextureAsset_id = card.texture_id },
            },
        };
        game.GachaBoxVisuals = [.. game.GachaBoxVisuals, crate];
        AddRow(crate, genre);

        BeatmapPickerSelectionGroupTemplate songs = new(content.Root) { AvailableSongs = true, BeatmapCount = -1 };
        songs.GenreTags = [tag];
        GachaBoxTemplate box = new(content.Root)
        {
            id = FirstId + genre.id, idLabel = genre.idLabel, nameLoc = genre.displayStringLoc,
            boxOpeningVisualRef = crate, boxVisualBakedImage_id = OrElse(genre.boxVisualBakedImage_id, FindPicture(content, genre)),
            boxVisualBackgroundGradient = genre.boxVisualBackgroundGradient,
            BeatmapPicker = new(content.Root) { PullCount = 1, SelectionGroups = [songs] },
        };
        game.GachaBoxTemplates = [.. game.GachaBoxTemplates, box];
        AddRow(box, genre);

        CaseTemplate filled = new(content.Root)
        {
            id = FirstId + genre.id, idLabel = genre.idLabel, card = card, gachaBoxToGenerate = box,
            displayNameLoc = genre.displayStringLoc,
            countRequiredToOpenCase = cardsForSong, pickWeight = 10,
        };
        game.CardBoxes = [.. game.CardBoxes, filled];
        AddRow(filled, genre);
        game.CaseSettings.allCardBoxes = [.. game.CaseSettings.allCardBoxes, filled];
        game.GachaBoxSettings.GenreBoxes = [.. game.GachaBoxSettings.GenreBoxes, box];

        void AddRow(ProtoItem row, SongGenreTemplate genre)
        {
            content.SetLabel(row, genre.idLabel);
            reader.AddRow(row.GetType(), row);
        }
    }

    /// <summary>Returns the genre's picture, or the one for songs of any genre if the genre has none yet.</summary>
    static string FindPicture(ContentSet content, SongGenreTemplate genre) =>
        "boxes/kinds/" + (File.Exists(Path.Combine(content.Folder, "art/boxes/kinds", genre.idLabel + ".webp")) ? genre.idLabel : "song");

    static string OrElse(string? id, string otherwise) => string.IsNullOrEmpty(id) ? otherwise : id;
}
