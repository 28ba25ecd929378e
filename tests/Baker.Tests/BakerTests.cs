using System.Globalization;
using System.Text.RegularExpressions;
using Kestrine.Baker;
using Kestrine.Rules.Songs;
using Quillon.Serialisation;

namespace Baker.Tests;

public sealed class BakerTests : IDisposable
{
    const string Seasons = "config/LiveOpsSeasonConfig/Seasons.xml";
    static readonly string authored = FindContent(), shortSound = Path.Combine(authored, "sounds/tap.ogg");
    /// <summary>
    /// Warnings that the real content may have at any time: about drafts, for example, and texts that wait for their translation.
    /// </summary>
    static HashSet<string>? knownWarnings;
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public BakerTests()
    {
        foreach (var part in new[] { "config", "texts", "art", "sounds", "templates", "songs/calibration" })
            foreach (var file in Directory.EnumerateFiles(Path.Combine(authored, part), "*", SearchOption.AllDirectories))
            {
                var copy = Path.Combine(folder, Path.GetRelativePath(authored, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                // Replaces long sounds by a short one, since they take long to decode.
                File.Copy(part == "sounds" && file.EndsWith(".ogg") ? shortSound : file, copy);
            }
        // Songs aren't copied, since baking them would take long. So no reward or promotion may give one.
        Write(Seasons, Regex.Replace(File.ReadAllText(Path.Combine(folder, Seasons)), " beatmaps=\"[^\"]*\"", ""));
        Write("config/GameConfig/FreeSongChoicePromos.xml",
            "<FreeSongChoicePromos><FreeSongChoicePromoTemplate id=\"2\" label=\"account\"/></FreeSongChoicePromos>");
        knownWarnings ??= FindWarnings(ContentBaker.Load(folder));
    }

    public void Dispose() => Directory.Delete(folder, true);

    static HashSet<string> FindWarnings(ContentSet content)
    {
        Kestrine.Baker.Checks.ContentCheck.RunAll(content);
        return [.. content.Findings.Where(static finding => !finding.IsError).Select(static finding => finding.Text)];
    }

    /// <summary>Bakes the content, and returns the findings that the test has caused.</summary>
    IEnumerable<Finding> Bake(bool ship = false, DateTime? today = null) =>
        ContentBaker.Bake(folder, ship, today: today).Where(static finding => !knownWarnings!.Contains(finding.Text));

    [Fact]
    public void The_games_own_content_passes_all_checks()
    {
        var content = ContentBaker.Load(authored);
        foreach (var check in Kestrine.Baker.Checks.ContentCheck.All)
            check.Run(content);
        Assert.DoesNotContain(content.Findings, static finding => finding.IsError);
    }

    [Fact]
    public void Every_chart_file_becomes_a_beatmap_in_the_game()
    {
        var content = ContentBaker.Load(authored);
        var beatmaps = TesselModelGameConfigExtensions.GetAllBeatmapsInGame(content.Game, content.Songs).Beatmaps;
        var songs = Directory.GetFiles(authored, "song.xml", SearchOption.AllDirectories)
            .Where(static song => !Regex.IsMatch(File.ReadAllText(song), "availability=\"(Calibration|NotAvailable)\""));
        Assert.Equal(songs.Sum(static song => Directory.GetFiles(Path.GetDirectoryName(song)!, "*.chart").Length), beatmaps.Count);
        Assert.All(beatmaps.Select(beatmap => beatmap.BeatmapVariantReference!), variant =>
        {
            Assert.NotEmpty(variant.InteractionsReference!.InteractionData);
            Assert.NotNull(variant.Difficulty);
            Assert.InRange(variant.MaxScore, 1000, 10_000_000);
            Assert.InRange(variant.NumStars, 1, 5);
        });
        Assert.All(content.Songs.Songs, song => Assert.Single(song.GenreTags, tag => tag is not null));
    }

    [Fact]
    public void New_players_first_get_songs_with_few_notes_per_second()
    {
        var content = ContentBaker.Load(authored);
        var ordered = BeatmapWeightingProcessor.FindAllBeatmapsOrderedForFallbackPlayer(
            content.Game, content.Songs, BeatmapAvailability.InCampaign);
        double[] fullness = [.. ordered.GroupBy(static beatmap => beatmap.Song!).Select(static charts => charts
            .Select(static chart => chart.BeatmapVariantReference!.InteractionsReference!.InteractionData)
            .Max(notes => notes.Length / (notes[^1].GetStartBeatIndex() * 60 / charts.Key.BPM)))];
        Assert.True(fullness.Take(6).Average() < fullness.TakeLast(6).Average() - 0.5,
            "Whoever is new must get gentler songs than come last. Notes a second, in the order in which songs come: "
            + string.Join(' ', fullness.Select(static notes => $"{notes:0.0}")));
    }

    [Theory]
    [InlineData("bpm=\"100\"", "bpm=\"12000\"", "said to run at 12000")]
    [InlineData("id=\"calibration\"", "id=\"calibrtion\"", "id must be the folder's name")]
    [InlineData("genre=\"synth_pop\"", "genre=\"trial\"", "no genre \"trial\". There are drum_and_bass")]
    public void A_wrong_value_in_a_song_xml_is_reported_once(string right, string wrong, string complaint)
    {
        const string Song = "songs/calibration/song.xml";
        Spoil(Song, right, wrong);
        var told = Assert.Single(Bake());
        Assert.Contains(complaint, told.Text);
        Assert.Equal(Path.Combine(folder, Song), told.File);
    }

    [Fact]
    public void A_hand_written_table_can_be_baked_and_loaded_with_its_references()
    {
        Write("config/GameConfig/SongGenres.xml", """
            <SongGenres>
              <SongGenreTemplate id="7" label="trial" colour="FF6B5E" displayStringLoc="@genre-trial">
                <boxVisualBackgroundGradient><GradientColorKeyTO Color="120B2E" Time="0.5"/></boxVisualBackgroundGradient>
              </SongGenreTemplate>
            </SongGenres>
            """);
        foreach (var language in Directory.GetFiles(Path.Combine(folder, "texts")))
            File.AppendAllText(language, "genre-trial = Pop\\nmusic\n");
        Assert.Empty(Bake());

        var root = new TesselRoot();
        var config = ProtoItem.FromBytes<GameConfig>(File.ReadAllBytes(Path.Combine(folder, "baked/GameConfig.bytes")), root);
        ProtoItem.FromBytes<LangConfig>(File.ReadAllBytes(Path.Combine(folder, "baked/LangConfig.bytes")), root);
        var genre = config.GetSongGenreById(7)!;
        Assert.Equal("Pop\nmusic", genre.displayStringLoc!.translations.Single(static line => line.key == "en").value);
        Assert.Equal(0.5f, genre.boxVisualBackgroundGradient!.ColorKeys.Single().Time);
        Assert.Equal("stage", config.Gameplay.rhythmGameVisuals!.id);
    }

    [Fact]
    public void The_baker_writes_even_fields_that_the_game_itself_never_writes()
    {
        AddRow("ShufflePlayBeatmapPickers", """<ShufflePlayBeatmapPickerDefinition id="99" label="stars" StarRequirementValue="4"/>""");
        Assert.Empty(Bake());
        var config = ProtoItem.FromBytes<GameConfig>(File.ReadAllBytes(Path.Combine(folder, "baked/GameConfig.bytes")), new TesselRoot());
        Assert.Equal(4, config.GetShufflePlayBeatmapPickerById(99)!.StarRequirementValue);
    }

    [Theory]
    [InlineData("""<SongGenreTemplate id="7" label="trial" color="x"/>""", "has no field color")]
    [InlineData("""<SongGenreTemplate label="trial"/>""", "needs an id")]
    [InlineData("""<SongGenreTemplate id="7"/>""", "needs a label")]
    [InlineData("""<SongGenreTemplate id="7" label="trial" isValidQuestTag="yes"/>""", "true or false")]
    [InlineData("""<SongGenreTemplate id="7" label="trial" displayStringLoc="@genre-trial"/>""", "No text is called \"genre-trial\"")]
    [InlineData("""<SongGenreTemplate id="7" label="trial" largeImage="art/pop"/>""", "write @")]
    [InlineData("""<SongGenreTemplate id="7" label="trial"><Grade/></SongGenreTemplate>""", "has no field Grade")]
    [InlineData("""<Grade id="7" label="trial"/>""", "Grade is none")]
    public void A_mistake_in_a_row_is_reported_with_its_line(string row, string text)
    {
        Write("config/GameConfig/SongGenres.xml", $"<SongGenres>\n  {row}\n</SongGenres>");
        var finding = Assert.Single(Bake());
        Assert.Contains(text, finding.Text);
        Assert.Equal(("SongGenres.xml", 2), (Path.GetFileName(finding.File), finding.Line));
        Assert.False(Directory.Exists(Path.Combine(folder, "baked")));
    }

    [Fact]
    public void A_changed_or_reused_id_of_a_shipped_row_is_reported()
    {
        var file = "config/SongConfig/SongGroups.xml";
        Write(file, """<SongGroups><SongGroup id="1" label="pop"/><SongGroup id="2" label="rock"/></SongGroups>""");
        Assert.Empty(Bake(ship: true));
        Assert.Empty(Bake());
        Write(file, """<SongGroups><SongGroup id="3" label="pop"/><SongGroup id="2" label="jazz"/></SongGroups>""");
        Assert.Collection(Bake(),
            finding => Assert.Contains("pop was shipped as SongGroups number 1", finding.Text),
            finding => Assert.Contains("number 2 was shipped as rock", finding.Text));
    }

    [Theory]
    [InlineData("startTime=\"2025-07-28\" endTime=\"2025-08-25\" beginsRound=\"true\"", "would cut short")]
    [InlineData("startTime=\"2025-09-08\" endTime=\"2025-10-06\"", "would move the dates of all that is to come")]
    [InlineData("startTime=\"2025-09-01\" endTime=\"2025-09-08\" once=\"true\"", "cut short night-bus-22, which players know")]
    [InlineData("startTime=\"2025-09-15\" endTime=\"2025-09-22\" once=\"true\"", "No season would run from 2025-09-22")]
    [InlineData("startTime=\"2025-09-29\" endTime=\"2025-10-06\" once=\"true\"", null)]
    [InlineData("startTime=\"2025-09-08\" endTime=\"2025-10-06\" beginsRound=\"true\"", null)]
    public void A_new_season_must_fit_into_the_shipped_calendar(string dates, string? expected)
    {
        // Long ago, before any season that may still be added to the content.
        DateTime today = new(2025, 8, 11, 21, 0, 0, DateTimeKind.Utc);
        Assert.DoesNotContain(Bake(ship: true, today: today), static finding => finding.IsError);
        var rows = File.ReadAllText(Path.Combine(folder, Seasons));
        AddSeason($"""<LiveOpsSeasonTemplate id="9000" label="trial-time" enabled="true" {dates}/>""");
        var errors = Bake(today: today).Where(static finding => finding.IsError).ToList();
        if (expected == null) Assert.Empty(errors);
        else Assert.Contains(errors, finding => finding.Text.Contains(expected) && finding.File.EndsWith("Seasons.xml"));
        // The dates of a season that was shipped can't be changed either.
        Write(Seasons, rows.Replace("2024-01-29", "2024-02-05"));
        Assert.Contains(Bake(today: today), static finding => finding.Text.Contains("night-bus was shipped as"));
    }

    [Fact]
    public void Shipped_seasons_are_not_reported_as_changed_if_the_computer_uses_another_calendar()
    {
        Assert.Empty(Bake(ship: true));
        var own = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("th-TH");
        try { Assert.Empty(Bake()); }
        finally { CultureInfo.CurrentCulture = own; }
    }

    [Fact]
    public void An_inserted_season_with_wrong_dates_is_reported_instead_of_the_season_after_it()
    {
        const string Next = """<LiveOpsSeasonTemplate id="101" """;
        Spoil(Seasons, Next,
            $"""<LiveOpsSeasonTemplate id="9000" label="trial-time" enabled="true" startTime="2025-09-29" endTime="2025-10-06"/>{"\n"}{Next}""");
        var told = Assert.Single(Bake(), static finding => finding.Text.Contains("must begin when"));
        Assert.Contains("trial-time must begin when night-bus ends, or say once=\"true\"", told.Text);
    }

    [Fact]
    public void A_one_time_season_that_is_shipped_after_its_end_causes_only_a_warning()
    {
        DateTime before = new(2025, 8, 11, 21, 0, 0, DateTimeKind.Utc), after = new(2025, 10, 13, 21, 0, 0, DateTimeKind.Utc);
        var calendar = Path.Combine(folder, "calendar.txt");
        Assert.DoesNotContain(Bake(ship: true, today: before), static finding => finding.IsError);
        var shipped = File.ReadAllText(calendar);
        AddSeason("""<LiveOpsSeasonTemplate id="9000" label="trial-time" enabled="true" once="true" startTime="2025-09-29" endTime="2025-10-06"/>""");
        Assert.DoesNotContain(Bake(today: before), IsTold);
        // If a season is shipped after its end, nobody sees it.
        var told = Assert.Single(Bake(ship: true, today: after), IsTold);
        Assert.Equal(("Seasons.xml", false), (Path.GetFileName(told.File), told.IsError));
        Assert.Equal(shipped, File.ReadAllText(calendar));
        // A season that was shipped in time causes no warning, even after its end.
        Assert.DoesNotContain(Bake(ship: true, today: before), IsTold);
        Assert.DoesNotContain(Bake(today: after), IsTold);

        static bool IsTold(Finding finding) => finding.Text.Contains("trial-time is over since 2025-10-06, and nobody has seen it");
    }

    /// <summary>The last argument is the line that a merge adds, and the one before it is the line that was there.</summary>
    [Theory]
    [InlineData("ids.txt", "Grades {0} {1}", "Grades {0} gold-leaf")]
    [InlineData("ids.txt", "Grades {0} {1}", "Grades 999 {1}")]
    [InlineData("calendar.txt", "Seasons 100 night-bus round 2024-01-01T00:00 2024-01-29T00:00", "Seasons 100 day-bus round 2024-01-01T00:00 2024-01-29T00:00")]
    [InlineData("charts.txt", "calibration-easy 1 {2}", "calibration-easy 2 1FEBFD26")]
    public void A_wrong_line_that_a_merge_adds_to_a_list_of_shipped_content_is_reported(string list, string right, string wrong)
    {
        Assert.Empty(Bake(ship: true));
        var file = Path.Combine(folder, list);
        var lines = File.ReadAllLines(file).ToList();
        var grade = File.ReadLines(Path.Combine(folder, "ids.txt")).First(static line => line.StartsWith("Grades ")).Split(' ', 3);
        var notes = File.ReadLines(Path.Combine(folder, "charts.txt"))
            .First(static line => line.StartsWith("calibration-easy ")).Split(' ')[^1];
        (right, wrong) = (string.Format(right, grade[1], grade[2], notes), string.Format(wrong, grade[1], grade[2], notes));
        // The wrong line may stand before or after the right one.
        foreach (var place in new[] { lines.IndexOf(right), lines.IndexOf(right) + 1 })
        {
            File.WriteAllLines(file, [.. lines[..place], wrong, .. lines[place..]]);
            var told = Assert.Single(Bake());
            Assert.Equal((file, place + 1), (told.File, told.Line));
            Assert.Contains($"take out this line, \"{wrong}\"", told.Text);
        }
        File.WriteAllLines(file, [.. lines, "<<<<<<< HEAD"]);
        Assert.EndsWith("is no line of this list: take it out", Assert.Single(Bake()).Text);
    }

    /// <summary>With each new version of a chart, players lose their results on it.</summary>
    [Fact]
    public void A_chart_may_get_a_new_version_only_if_its_notes_have_changed()
    {
        var song = File.ReadAllText(Path.Combine(folder, "songs/calibration/song.xml"));
        Assert.Empty(Bake(ship: true));
        Write("songs/calibration/song.xml", song.Replace("<Chart ", "<Chart version=\"2\" "));
        Assert.Contains("has the notes of version 1 still", Assert.Single(Bake()).Text);

        var chart = Directory.GetFiles(Path.Combine(folder, "songs/calibration"), "*.chart").Single();
        File.WriteAllText(chart, File.ReadAllText(chart).Replace("81;", "80;").Replace("25:4:4.25:1;", ""));
        Assert.Empty(Bake(ship: true));
        Write("songs/calibration/song.xml", song);
        Assert.Contains("was shipped as version 2", Assert.Single(Bake()).Text);
    }

    [Fact]
    public void A_template_file_is_assigned_to_the_configuration_field_of_the_same_name()
    {
        Write("templates/screens/shop/shop_screen.xml", "<Template/>");
        Write("templates/play/game_camera.xml", "<Template/>");
        var content = ContentBaker.Load(folder);
        Assert.Equal(
            ("screens/shop/shop_screen", "play/game_camera"),
            (content.Game.UIConfig.Screens.ShopScreen!.id, content.Game.GameplayAssets.GameCamera!.id));
        Assert.Empty(content.Findings);
        Write("templates/screens/season/shop_screen.xml", "<Template/>");
        Assert.Contains(
            "ShopScreen could be screens/season/shop_screen or screens/shop/shop_screen",
            Assert.Single(ContentBaker.Load(folder).Findings, static finding => finding.IsError).Text);
    }

    [Theory]
    [InlineData("ScalingConfig/levels", "<ScalingLevel id=\"low\">", "<ScalingLevel id=\"low\"><GeometryScalingModule lodBias=\"2\"/>",
        "GeometryScalingModule changes nothing here")]
    [InlineData("GameConfig/FeatureFlags", "<FeatureFlags", "<FeatureFlags LiveOpsSongShuffleEvent=\"@on\"",
        "LiveOpsSongShuffleEvent changes nothing here")]
    [InlineData("GameConfig/FtueConfig", "<FtueConfig", "<FtueConfig challengesUnlockedRequirement=\"@always\"",
        "challengesUnlockedRequirement changes nothing here")]
    [InlineData("GameConfig/EmojiSets", "label=\"house\"", "label=\"house\" TagColour=\"FFC14D\"", "TagColour changes nothing here")]
    [InlineData("GameConfig/PromoInterstitialTemplates",
        "breakPopupsFlow=\"true\"> <artwork id=\"journey/theatre\" width=\"1000\" height=\"720\"/> "
        + "<showRequirement sharedRequirement=\"@knows-the-game\"/> <interstitalActionTemplate><GoToShopInterstitialActionTemplate/>",
        "forceCallToAction=\"true\" dontCloseAfterCTA=\"true\"> <interstitalActionTemplate><LinkInterstitialActionTemplate/>",
        "no way out but the back key")]
    // A popup stays open if its button opens the account service's window, or has no action.
    [InlineData("GameConfig/PromoInterstitialTemplates", "maxShowCount=\"-1\" prefab=\"@screens/accounts/hyid_surface_dialog\"",
        "forceCallToAction=\"true\" dontCloseAfterCTA=\"true\"", "no way out but the back key")]
    [InlineData("GameConfig/PromoInterstitialTemplates",
        "breakPopupsFlow=\"true\"> <artwork id=\"journey/theatre\" width=\"1000\" height=\"720\"/> "
        + "<showRequirement sharedRequirement=\"@knows-the-game\"/> <interstitalActionTemplate><GoToShopInterstitialActionTemplate/></interstitalActionTemplate>",
        "forceCallToAction=\"true\" dontCloseAfterCTA=\"true\">", "no way out but the back key")]
    [InlineData("GameConfig/FeatureFlags", " NextCampaignGachaBoxContributeBugfix=\"@on\"", "",
        "NextCampaignGachaBoxContributeBugfix can't be switched off")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "startTime=\"2026-01-05\" endTime=\"2126-01-05\"",
        "startTime=\"2020-01-05\" endTime=\"2020-02-05\"", "is over since 2020-02-05")]
    public void A_useless_setting_or_a_popup_that_cannot_be_closed_causes_a_warning(
        string table, string text, string replacement, string warning)
    {
        Spoil($"config/{table}.xml", text, replacement);
        Assert.Contains(Bake(), finding => !finding.IsError && finding.Text.Contains(warning));
    }

    [Fact]
    public void An_announcement_with_the_sign_in_dialog_needs_no_close_button()
    {
        const string Dialog = "prefab=\"@screens/accounts/hyid_surface_dialog\"";
        Spoil(
            "config/GameConfig/PromoInterstitialTemplates.xml", Dialog, Dialog + " forceCallToAction=\"true\" dontCloseAfterCTA=\"true\"");
        Assert.Empty(Bake());
    }

    [Theory]
    [InlineData("GameConfig/FtueConfig", " shopEnabledReq=\"@always\"", "", "shopEnabledReq isn't set, which counts as met")]
    [InlineData("GameConfig/SharedRequirements", "<RequireAllOf/>", "<RequireBragAvailable/>", "Nothing evaluates RequireBragAvailable")]
    [InlineData(
        "GameConfig/FtueUiElements", "uiElements=\"play-next\"", "uiElements=\"play-next league\"", "league has a condition already")]
    [InlineData("GameConfig/SharedRequirements", "id=\"always\"", "id=\"always\" sharedRequirement=\"@always\"", "leads back to itself")]
    [InlineData("GameConfig/TopOfFunnelConfig", "HitAreaDefaultTime=\"…\"", "", "HitAreaDefaultTime must be above 0")]
    [InlineData("GameConfig/TopOfFunnelConfig", "<ScoreTypeName scoreType=\"B\" earlyNameLoc=\"@score-great\"",
        "<ScoreTypeName scoreType=\"None\" earlyNameLoc=\"@score-great\"", "no word for B")]
    [InlineData("GameConfig/TopOfFunnelConfig", "<FeedbackColourByScoreType ScoreType=\"B\"", "<FeedbackColourByScoreType ScoreType=\"A\"",
        "FeedbackColoursByScoreType has two rows for A")]
    [InlineData("GameConfig/Grades", "rank=\"3\"", "rank=\"2\"", "has the rank of")]
    [InlineData("LangConfig/languages", "en-GB", "en", "culture of a country")]
    [InlineData("LangConfig/languages", "en-GB", "en_GB!", "culture of a country")]
    [InlineData("../songs/calibration/song", "bpm=\"100\"", "", "needs the attribute bpm")]
    [InlineData("../songs/calibration/song", "bpm=\"100\"", "bpm=\"fast\"", "should be a number")]
    [InlineData("../songs/calibration/song", "bpm=\"100\"", "bpm=\"100\" metre=\"6/8\"", "isn't the song's metre")]
    [InlineData("../songs/calibration/song", "easy.chart", "eazy.chart", "There is no file eazy.chart")]
    [InlineData("../songs/calibration/song", "#6CF5C2", "green", "\"green\" is no colour")]
    [InlineData("../songs/calibration/song", "cover.svg", "covr.svg", "The cover is called cover.svg")]
    [InlineData("../songs/calibration/song", "<Song ", "<Song <", "Song that begins here isn't closed")]
    [InlineData("../sounds/start", "<Volume to=\"0\"", "<Volum to=\"0\"", "Unknown action 'Volum'")]
    [InlineData("../sounds/music", "cue=\"GLUE_START\"", "", "gives the cue GLUE_START")]
    [InlineData("../sounds/music", "name=\"MusicSystemStart\"", "name=\"MusicStart\"", "no song could be played")]
    [InlineData("GameConfig/LiveOpsLeaderboardEventSettings", "botJoinMinWaitSecs=\"…\"", "", "No bot would join")]
    [InlineData("GameConfig/ShowdownBots", "", "<ShowdownBots/>", "a skill of 0 would be alone")]
    [InlineData("GameConfig/LiveOpsTotaliserEventSettings", "ftueFirstSongRefreshFreeFlagUsed=\"@free-refresh-used\"", "",
        "Every refresh would be free")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents", "2100-01-01", "2099-01-01", "runs out")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents", "id=\"20000\"", "id=\"10900\"", "needs an id of 15000 or more")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents", "eventEndedCooloffDuration=\"…h\"", "eventEndedCooloffDuration=\"1h\"",
        "before its last rooms")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents",
        "<fallbackReward><CurrencyRewardTemplate Currency=\"@gems\" Amount=\"…\"/></fallbackReward>", "", "could give nothing")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents", "</uniqueTier>",
        "<fallbackReward><CurrencyRewardTemplate Currency=\"@gems\" Amount=\"25\"/></fallbackReward></uniqueTier>", "while others are missing")]
    [InlineData("LiveOpsSeasonConfig/Seasons", "2024-03-25", "2024-03-24", "must last whole weeks")]
    [InlineData("LiveOpsSeasonConfig/Seasons", "</Seasons>",
        "<LiveOpsSeasonTemplate id=\"9000\" label=\"trial-time\" enabled=\"true\" endTime=\"2025-10-06\" once=\"true\"/></Seasons>",
        "trial-time needs a startTime")]
    [InlineData("LiveOpsEventConfig/LiveOpsEvents", " startTime=\"2027-01-18\"", "", "showdown-golden-fox needs a startTime")]
    [InlineData("GameConfig/ShopItems", "ShowEndTime=\"2100-01-01\"", "ShowEndTime=\"2027-01-01\"", "runs out: its ShowEndTime")]
    [InlineData(
        "GameConfig/SkuMapping", "</SkuMapping>", "<SkuMappingIAP id=\"99\" label=\"euros\"/></SkuMapping>", "Nothing is sold for money")]
    [InlineData("GameConfig/Purchasables", "currency=\"@coins\" amount=\"…\"", "currency=\"@coins\" amount=\"-1000\"", "amount is -1000")]
    [InlineData("GameConfig/Purchasables", "Currency=\"@gems\" Amount=\"…\"", "Currency=\"@gems\" Amount=\"-15\"", "Amount is -15")]
    [InlineData("GameConfig/ShopItems", "MaximumPurchaseCount=\"…\"", "MaximumPurchaseCount=\"-3\"", "MaximumPurchaseCount is -3")]
    [InlineData("../songs/calibration/song", "to=\"", "to=\"9", "and the song from 0 to")]
    [InlineData("GameConfig/ShopItems", "repeatsDaily=\"true\" HideEndTime=\"true\" MaximumPurchaseCount=\"1\"", "repeatsDaily=\"true\"",
        "daily-gift could be taken again and again")]
    [InlineData("GameConfig/ShopItems", " TitleLoc=\"@shop-daily-gift\"", "", "daily-gift needs its TitleLoc")]
    [InlineData("GameConfig/ShopSettings", "<cycleSettings duration=\"…d\" timeOfDay=\"…h\"/></ThemeBoxSettings>",
        "<cycleSettings/></ThemeBoxSettings>", "Themed boxes never show")]
    [InlineData("GameConfig/ShopSettings", "<cycleSettings duration=\"…d\" timeOfDay=\"…h\"/> <beatmapPicker",
        "<cycleSettings/><beatmapPicker", "one featured song for ever")]
    [InlineData("GameConfig/ReactivationBundles", " cooldown=\"…d\"", "", "needs a cooldown")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "Currency=\"@gems\"", "Currency=\"@coins\"", "has other rewards")]
    [InlineData(
        "LiveOpsBundleConfig/LiveOpsBundleGroups",
        "</LiveOpsBundleGroups>", "<LiveOpsBundleGroupTemplate id=\"99\" label=\"lone\"/></LiveOpsBundleGroups>",
        "needs two bundles or more")]
    [InlineData("LiveOpsBundleConfig/LiveOpsBundles", "<GenericLiveOpsBundleTemplate id=\"1\" label=\"roadie\"",
        "<CardsLiveOpsBundleTemplate id=\"1\" label=\"roadie\"/><GenericLiveOpsBundleTemplate id=\"99\" label=\"other\"",
        "roadie would have no tile")]
    [InlineData("GameConfig/GachaBoxTemplates", "CampaignBoxCountdownDuration=\"…s\"", "CampaignBoxCountdownDuration=\"20s\"",
        "would wait for ever")]
    [InlineData(
        "GameConfig/GachaBoxTemplates", "AvailableSongs=\"true\" BeatmapCount=\"-1\"", "AvailableSongs=\"true\"", "would draw no song")]
    [InlineData("GameConfig/GachaBoxSettings", "OpenedGachaBoxHistorySize=\"…\"", "OpenedGachaBoxHistorySize=\"1\"", "would never be due")]
    [InlineData("GameConfig/CampaignGachaBoxesSettings", "<RequirementAndValue value=\"…\"/>", "", "Slots could never be filled")]
    [InlineData(
        "GameConfig/StarMilestones", "label=\"cellar\" starsRequired=\"0\"", "label=\"cellar\" starsRequired=\"1\"", "must need no stars")]
    [InlineData("GameConfig/Venues", "numCampaignSongs=\"1000\"", "numCampaignSongs=\"0\"", "stay locked for ever")]
    [InlineData("LiveOpsCallingCardsConfig/CallingCards", "</CallingCards>",
        "<CallingCardTemplate id=\"99\" label=\"attic\" set=\"@house\"/></CallingCards>", "Nobody can get attic")]
    [InlineData("LiveOpsCallingCardsConfig/CallingCards", "cards/lamps\" width=\"960\"", "cards/lamps\" width=\"690\"",
        "it is 960 x 320, and not 690 x 320")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "idLabel=\"encore\"", "idLabel=\"encor\"", "its idLabel says encor")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "id=\"encore\" idLabel=\"encore\"", "id=\"en core\" idLabel=\"en core\"",
        "can't stand in a link")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "</LiveOpsDeeplinkRewards>",
        "<LiveOpsDeeplinkRewardTemplate id=\"Encore\" idLabel=\"Encore\"/></LiveOpsDeeplinkRewards>", "differ only in capitals")]
    [InlineData("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "Amount=\"…\"", "Amount=\"20000000000\"",
        "a whole number from -2147483648 to 2147483647")]
    [InlineData("LiveOpsProfileIconConfig/LiveOpsProfileIcons", "id=\"cosmetics/icons/fox\"", "id=\"cosmetics/icons/dodo\"", "no picture")]
    public void Values_that_would_break_the_game_are_refused(string file, string text, string instead, string expected)
    {
        Spoil($"config/{file}.xml", text, instead);
        Assert.Contains(Bake(), finding => finding.IsError && finding.Text.Contains(expected));
    }

    /// <summary>
    /// Each mistake is reported at its place, which is the text in the last column. Errors that only follow from it aren't reported.
    /// </summary>
    [Theory]
    [InlineData("art/ui/panel.svg", "/>", ">", "stop that begins here isn't closed", "id=\"body\"")]
    [InlineData("art/ui/none.svg", "", "<g/>", "This holds no picture", "<g/>")]
    [InlineData("art/ui/panel.svg", "2000/svg", "2000/sgv", "it must begin with <svg xmlns=\"http://www.w3.org/2000/svg\"", "<svg")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "</Seasons>", """

        <LiveOpsSeasonTemplate id="9000" label="trial-time" enabled="true" once="true" startTime="2025-09-29" endTime="2025-10-06"/>
        <LiveOpsSeasonTemplate id="9001" label="later-time" enabled="true" once="true" startTime="2025-09-29" endTime="2025-10-06"/></Seasons>
        """, "later-time must begin when trial-time is over, on 2025-10-06, or later", "later-time")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "label=\"high-tide\"", "label=\"high tide\"",
        "\"high tide\" can't be shipped", "high tide")]
    [InlineData("config/LiveOpsEventConfig/LiveOpsEvents.xml", "label=\"showdown-golden-fox\"", "label=\"showdown golden fox\"",
        "\"showdown golden fox\" can't be shipped", "golden fox")]
    [InlineData("texts/en.txt", "quit-screen-description =", "quit-screen-descripton =", "did you mean quit-screen-description?", "quit-screen-descripton")]
    [InlineData("texts/de.txt", "quit-screen-description =", "quit-screen-descripton =", "did you mean quit-screen-description?", "quit-screen-descripton")]
    [InlineData("texts/de.txt", "# ", "only-here = Ja\n# ", "\"only-here\" has no text in English: write it in en.txt, or take it out of de.txt", "only-here")]
    [InlineData("texts/en.txt", "quit-screen-ok = ", "quit-screen-ok = [player] ", "in English than in every other language: [player], not none", "[player]")]
    [InlineData("texts/fr.txt", "quit-screen-ok = ", "quit-screen-ok = [player] ", "in Français than in English: [player], not none", "[player]")]
    [InlineData("texts/de.txt", "quit-screen-ok = ", "quit-screen-ok = <style=Link>", "<style=Link> without its end: write </style>", "<style=Link>")]
    [InlineData("texts/de.txt", "quit-screen-ok = ", "quit-screen-ok = <style=title>Ja</style> ", "names the style title, and templates/text_tags.xml has only Link", "<style=title>")]
    [InlineData("texts/ja.txt", "</link>", "", "<link=terms> without its end", "<link=terms>")]
    [InlineData("texts/en.txt", "quit-screen-ok = ", "quit-screen-ok = </b>", "</b> that closes nothing", "</b>")]
    [InlineData("texts/deutsch.txt", "", "ok = Ja", "No language of the game has this file. There are en.txt (English), de.txt", "ok")]
    [InlineData("my_song/song.xml", "", "<Song/>", "each has a folder of its own in songs/", "<Song/>")]
    [InlineData("templates/shop.xml", "", "<Template>\n<TamberText formatTranslation=\"quit-screen-okay\"/></Template>",
        "No text is called \"quit-screen-okay\"; did you mean quit-screen-ok?", "okay")]
    [InlineData("songs/calibration/song.xml", "seconds=\"", "seconds=\"4", "song.ogg lasts 55.3 seconds, and not 455.3", "seconds")]
    [InlineData("songs/calibration/song.xml", "<Files music=\"song.ogg\"", "<Files", "needs the attribute music", "<Files")]
    [InlineData("songs/calibration/song.xml", "<Colours", "<Colors", "Song has no element Colors; did you mean Colours?", "<Colors")]
    [InlineData("songs/calibration/song.xml", "<Chart", "<Chrat", "Song has no element Chrat; did you mean Chart?", "<Chrat")]
    [InlineData("songs/calibration/song.xml", "difficulty=", "dificulty=", "Chart has no attribute dificulty; did you mean difficulty?", "dificulty")]
    [InlineData("songs/calibration/song.xml", "loop=\"true\"", "loop=\"ture\"", "loop: \"ture\" should be true or false", "ture")]
    [InlineData("songs/calibration/song.xml", "name=\"preview\"", "name=\"game\"", "two segments called game; did you mean preview?", "to=\"20\"")]
    [InlineData("songs/calibration/song.xml", "bpm=\"100\"", "bpm=\"10,0\"", "\"10,0\" should be a number", "bpm")]
    [InlineData("songs/calibration/song.xml", " bars=\"22\"", "", "Song needs the attribute bars", "<Song")]
    [InlineData("sounds/effects.xml", "\"TapInteraction\"", "\"TapInteracton\"", "Nothing plays TapInteracton; did you mean TapInteraction?", "TapInteracton")]
    [InlineData("sounds/effects.xml", "\"HitGreat\"", "\"HitGraet\"", "Nothing plays HitGraet; did you mean HitGreat?", "HitGraet")]
    [InlineData("sounds/effects.xml", "sound=\"star\"", "sound=\"stars\"", "There is no file stars.ogg; did you mean star.ogg?", "stars")]
    [InlineData("sounds/start.xml", "title/song", "titel/song", "There is no file titel/song.ogg; did you mean title/song.ogg?", "<Song")]
    [InlineData("sounds/start.xml", "\"title/song.ogg\"", "\"\"", "Files needs the attribute music", "<Files")]
    [InlineData("sounds/music.xml", "measures=\"0\"", "measures=\"99999999999\"", "should be playing, or an octave from 0 to 7", "99999999999")]
    [InlineData("config/GameConfig/GachaBoxTemplates.xml", " fixedOptions=\"@one-kind\"", "", " couldn't be filled", "<DropCards><fixedCards>")]
    [InlineData("config/GameConfig/GachaBoxTemplates.xml", "CardAndCountTO card=\"@gems\"", "CardAndCountTO", "needs its card", "<CardAndCountTO count")]
    [InlineData("config/GameConfig/GachaBoxTemplates.xml", "card=\"@gems\" count=\"…\"", "card=\"@gems\"", "needs its count", "card=\"@gems\"/>")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", " profileIcon=\"@bear\"", "", "needs its profileIcon", "<ProfileIconRewardTemplate/>")]
    [InlineData("config/GameConfig/StarMilestones.xml", " Venue=\"@theatre\"", "", "needs its Venue", "<VenueRewardTemplate/>")]
    [InlineData("config/GameConfig/Purchasables.xml", " rewardTags=\"@gold\"", "", "needs its rewardTags", "<CosmeticGachaBoxRewardTemplate/>")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "pointsRequired=", "pointsRequird=", "did you mean pointsRequired?", "pointsRequird")]
    [InlineData("config/GameConfig/Grades.xml", "RequiredScoreFraction=\"…\"", "RequiredScoreFraction=\"O.27\"", "should be a number", "O.27")]
    [InlineData("songs/calibration/song.xml", "#3B1E6D\"/>", "#3B1E6D\"", "Colours that begins here isn't closed: it ends with />", "<Colours")]
    [InlineData("config/GameConfig/Purchasables.xml", "label=\"wishlist-box\"><Cost", "label=\"wishlist-box\"><Csot", "did you mean Cost?", "<Csot")]
    [InlineData("config/GameConfig/SongGenres.xml", "colour=\"2FD4D9\"", "colour=\"cyan\"", "drum_and_bass needs its colour, like FF6B5E", "cyan")]
    [InlineData("config/GameConfig/TopOfFunnelConfig.xml", "<IntForScoreType ScoreType=\"APLUS\"", "<IntForScoreType ScoerType=\"APLUS\"",
        "did you mean ScoreType?", "ScoerType")]
    [InlineData("config/GameConfig/ShopItems.xml", "label=\"daily-gift\"", "\n lable=\"daily-gift\"", "did you mean label?", "lable")]
    [InlineData("config/GameConfig/ShopItems.xml", " id=\"1\"", "\n id=\"l\"", "id: \"l\" should be a whole number", "id=\"l\"")]
    [InlineData("config/GameConfig/Purchasables.xml", "</Rewards>", "", "</Rewards> before the </InGameCurrencyPurchasableTemplate> in line 3", "<InGame")]
    [InlineData("config/GameConfig/Purchasables.xml", "\"@coins\"", "\"@coins", "a \" further ahead in the line", "\"@coins ")]
    [InlineData("config/GameConfig/Purchasables.xml", "label=\"", "label=\"R&B", "A & is written &amp; here", "R&B")]
    [InlineData("config/GameConfig/Purchasables.xml", "</Purchasables>", "", "Purchasables that begins here isn't closed", "<Purchasables>")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "</Seasons>", "", "Seasons that begins here isn't closed", "<Seasons>")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "</levels>", "<LiveOpsSeasonLevel pointsRequired=\"1\"/></levels>", "this asks for 1, and that for ", "pointsRequired=\"1\"/>")]
    [InlineData("config/LiveOpsSeasonConfig/Seasons.xml", "nameLoc=", "titleLoc=", "has no field titleLoc; there are nameLoc", "titleLoc")]
    [InlineData("config/LiveOpsProfileIconConfig/LiveOpsProfileIcons.xml", "cosmetics/icons/fox", "cosmetics/icons/fxo",
        "should be art/cosmetics/icons/fxo.svg, or .webp; did you mean cosmetics/icons/fox?", "icons/fxo")]
    public void A_mistake_is_reported_only_once_and_where_it_was_made(
        string file, string text, string instead, string expected, string place)
    {
        Spoil(file, text, instead);
        var told = Assert.Single(Bake(ship: true));
        Assert.Contains(expected, told.Text);
        // After an error, nothing is recorded as shipped.
        Assert.Equal(told.IsError ? 0 : 3, Directory.GetFiles(folder, "*.txt").Length);
        var path = Path.Combine(folder, file);
        Assert.Equal((path, 1 + Array.FindIndex(File.ReadAllLines(path), line => line.Contains(place))), (told.File, told.Line));
    }

    [Theory]
    [InlineData("_demo", true)]
    [InlineData("my demo", false)]
    [InlineData("=demo", false)]
    public void A_song_name_with_invalid_characters_is_reported(string name, bool isShipped)
    {
        var song = Directory.CreateDirectory(Path.Combine(folder, "songs", name)).FullName;
        foreach (var file in Directory.GetFiles(Path.Combine(folder, "songs/calibration")))
            File.Copy(file, Path.Combine(song, Path.GetFileName(file)));
        song = Path.Combine(song, "song.xml");
        File.WriteAllText(song, File.ReadAllText(song).Replace("id=\"calibration\"", $"id=\"{name}\""));
        string[] refused = isShipped ? [] : [song];
        Assert.Equal(refused, Bake(ship: true).Select(static finding => finding.File));
        Assert.Equal(refused, Bake().Select(static finding => finding.File));
    }

    [Fact]
    public void The_error_for_missing_music_or_charts_names_the_command_that_creates_them()
    {
        foreach (var made in new[] { "song.ogg", "easy.chart" }) File.Delete(Path.Combine(folder, "songs/calibration", made));
        var findings = Bake();
        foreach (var command in new[] { "render", "chart" })
            Assert.Contains(
                findings, finding => finding.Text.EndsWith($"dotnet run -c Release --project tools/Composer {command} calibration"));
    }

    [Fact]
    public void One_build_reports_all_mistakes_in_the_content()
    {
        (string File, string Text, string Instead, string Expected)[] slips =
        [
            ("NewsFeed/NewsFeedStories", "title=\"news-welcome\"", "title=\"news-welcom\"", "no text \"news-welcom\""),
            ("NewsFeed/NewsFeedStories", "requirements=\"has-stars\"", "requirements=\"songs-left\"", "Everybody would see style"),
            ("NewsFeed/NewsFeedStories", "action=\"GotoShop\"", "action=\"GotoStore\"", "No button leads to \"GotoStore\", only to GotoShop"),
            ("GameConfig/FtueTriggers", "pointToUiElement=\"season\"", "pointToUiElement=\"seasons\"", "Nothing is tagged \"seasons\""),
            ("GameConfig/FtueTriggers", "label=\"song-over\" trigger=\"OnRhythmGameResultFinished\"", "label=\"song-over\"", "song-over never comes"),
            ("GameConfig/SkuMapping", "amount=\"…\"", "", " would cost nothing"),
            // If a row has an unreadable value, its missing fields aren't reported, but its other mistakes are.
            ("GameConfig/ShopItems", " TitleLoc=\"@shop-daily-gift\"", " TitleLoc=\"@shop-daily-gfit\"", "did you mean shop-daily-gift?"),
            ("GameConfig/ShopItems", "ShowEndTime=\"2100-01-01\"", "ShowEndTime=\"2027-01-01\"", " runs out"),
            ("GameConfig/ShopItems", "<RequireSongsLeftToUnlock/>", "<RequireSongsToUnlock/>", "has no field RequireSongsToUnlock"),
            ("GameConfig/ShopItems", "id=\"4\"", "id=\"3\"", "There are two ShopItemTemplate rows with the id 3"),
            ("GameConfig/StarMilestones", "\"milestone-1\" starsRequired=\"…\"", "\"milestone-1\"", "milestone-1 would be given at once"),
            ("GameConfig/StarMilestones", "Venue=\"@theatre\"", "Venue=\"@rooftop\"", "Nobody ever comes to theatre"),
            ("GameConfig/Venues", " badge=\"@harbour\"", "", "harbour needs its badge"),
            ("GameConfig/QuestionnaireQuestions", "analyticsAnswerId=\"band\"", "analyticsAnswerId=\"sunny\"", "two answers called sunny"),
            ("LiveOpsDeeplinkRewardConfig/LiveOpsDeeplinkRewards", "Amount=\"…\"", "Amount=\"2O\"", "should be a whole number"),
            ("LiveOpsCallingCardsConfig/CallingCards", "label=\"lamps\" set=\"@house\"", "label=\"lamps\" set=\"@hose\"", "did you mean house?"),
        ];
        foreach (var slip in slips) Spoil($"config/{slip.File}.xml", slip.Text, slip.Instead);
        var findings = Bake().ToList();
        Assert.All(slips, slip => Assert.Single(
            findings, finding => finding.Text.Contains(slip.Expected) && finding.Line > 1));
        Assert.Equal(slips.Length, findings.Count);
    }

    [Theory]
    [InlineData(44_100, 1, "needs 48000 samples a second; this has 44100")]
    [InlineData(48_000, 2, "ends within a page")]
    public void Music_that_the_game_could_not_play_is_refused(int rate, int part, string expected)
    {
        const int rateInFirstPage = 40;
        var file = Path.Combine(folder, "songs/calibration/song.ogg");
        var music = File.ReadAllBytes(file);
        BitConverter.TryWriteBytes(music.AsSpan(rateInFirstPage), rate);
        File.WriteAllBytes(file, music[..(music.Length / part)]);
        var finding = Assert.Single(Bake());
        Assert.Contains(expected, finding.Text);
        Assert.Equal(("song.ogg", true), (Path.GetFileName(finding.File), finding.IsError));
    }

    [Theory]
    [InlineData("[score]", "[points]", "has other values in Deutsch", true)]
    [InlineData("[score]", "[score", "has a [ without its ]", true)]
    // A missing translation is only a warning, since players see the English text instead.
    [InlineData("new-song =", "# new-song =", "\"new-song\" has no text in Deutsch", false)]
    public void A_missing_translation_or_a_wrong_placeholder_is_reported(string text, string instead, string expected, bool isError)
    {
        Spoil("texts/de.txt", text, instead);
        var finding = Bake().First(finding => finding.Text.Contains(expected));
        Assert.Equal(
            ("de.txt", isError || Environment.GetEnvironmentVariable("CI") == "true"), (Path.GetFileName(finding.File), finding.IsError));
    }

    [Fact]
    public void A_placeholder_that_the_game_never_fills_is_reported()
    {
        var content = ContentBaker.Load(authored);
        var text = content.Texts.translations.First(static text => text.translations.All(static line => line.value.Contains("[score]")));
        foreach (var line in text.translations) line.value = line.value.Replace("[score]", "[scoer]");
        foreach (var check in Kestrine.Baker.Checks.ContentCheck.All) check.Run(content);
        // There is only one finding, since the game fills all other values.
        var finding = Assert.Single(content.Findings, static finding => finding.Text.Contains("never fills"));
        Assert.EndsWith("did you mean score?", finding.Text);
    }

    [Theory]
    [InlineData("CardBoxes", """<CaseTemplate id="99" label="pop" countRequiredToOpenCase="10 0" pickWeight="1"/>""", "would open without cards")]
    [InlineData("ShopItems", """<ShopItemTemplate id="99" label="gems" TitleLoc="@shop-daily-gift" ShowEndTime="2100-01-01"/>""", "no section of the shop")]
    [InlineData("GachaBoxTemplates", """<GachaBoxTemplate id="99" label="box"/>""", "would be empty")]
    [InlineData("Purchasables", """<InGameCurrencyPurchasableTemplate id="99" label="pop"><Cost currency="@gems"/><Rewards><CurrencyRewardTemplate Currency="@coins" Amount="5"/></Rewards></InGameCurrencyPurchasableTemplate>""", "would cost nothing")]
    [InlineData("Purchasables", """<InGameCurrencyPurchasableTemplate id="99" label="pop"><Cost currency="@gmes" amount="5"/></InGameCurrencyPurchasableTemplate>""", "did you mean gems?")]
    [InlineData("QuestionnaireQuestions", """<QuestionnaireQuestionTemplate id="99" label="mood"><multiChoiceSettings MinChoices="1"/></QuestionnaireQuestionTemplate>""", "can't be answered")]
    [InlineData("QuestionnaireQuestions", """<QuestionnaireQuestionTemplate id="99" label="mood" visualType="Basic"/>""", "can't be answered")]
    public void An_incomplete_row_is_reported_once(string table, string row, string expected)
    {
        AddRow(table, row);
        Assert.Contains(expected, Assert.Single(Bake()).Text);
    }

    [Fact]
    public void An_audio_setting_gets_the_sound_event_of_the_same_name()
    {
        Assert.Empty(Bake());
        var root = new TesselRoot();
        var config = ProtoItem.FromBytes<GameConfig>(File.ReadAllBytes(Path.Combine(folder, "baked/GameConfig.bytes")), root);
        var audio = ProtoItem.FromBytes<AudioConfig>(File.ReadAllBytes(Path.Combine(folder, "baked/AudioConfig.bytes")), root);
        Assert.Equal("GameplayFlowEnter", config.Audio.GameplayFlowEnter!.audioEvent!.idLabel);
        Assert.Equal("MuteTrigger", audio.Settings!.MuteTrigger!.idLabel);
        Assert.NotEqual(0u, config.Audio.ResetMusicSwitch!.switchState);
        Assert.Equal(Enumerable.Range(0, 8), audio.EQEntries.Select(band => band.order));
        Assert.True(File.Exists(Path.Combine(folder, "baked/sounds/music.bank")));
    }

    [Fact]
    public void A_sound_event_that_a_template_plays_is_not_reported_as_misspelt()
    {
        var effects = File.ReadAllText(Path.Combine(folder, "sounds/effects.xml"));
        Write("sounds/effects.xml", effects.Replace("</Bank>", """<Event name="NewStars"><Play sound="star"/></Event></Bank>"""));
        Assert.Contains("did you mean NewStars0?", Assert.Single(Bake()).Text);
        Write("templates/shop.xml", """<Template><UIButton tapAudioTrigger="@NewStars"/></Template>""");
        Assert.Empty(Bake());
    }

    [Fact]
    public void The_baker_prints_why_it_has_skipped_stripping()
    {
        var console = Console.Out;
        using StringWriter said = new();
        Console.SetOut(said);
        try { Assert.Empty(Bake()); }
        finally { Console.SetOut(console); }
        Assert.Contains("Skipped stripping because Environment variable STRIPPING_ENABLED says ''.", said.ToString());
    }

    /// <summary>The game doesn't start if a listed file is missing, and systems and editors may delete their hidden files.</summary>
    [Fact]
    public void The_list_of_content_files_leaves_out_hidden_files()
    {
        FileList.Write(folder);
        var before = File.ReadAllText(Path.Combine(folder, FileList.Name));
        foreach (var name in new[] { "art/.DS_Store", "art/Thumbs.db", "templates/._home.xml", "templates/.git/home.xml", "templates/home.xml~" })
            Write(name, "hidden");
        FileList.Write(folder);
        Assert.Equal(before, File.ReadAllText(Path.Combine(folder, FileList.Name)));
    }

    /// <summary>Another build may be copying the files at the same time.</summary>
    [Fact]
    public void The_baker_does_not_rewrite_unchanged_files()
    {
        Assert.Empty(Bake());
        var before = new DateTime(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        var files = Directory.GetFiles(Path.Combine(folder, "baked"), "*", SearchOption.AllDirectories);
        foreach (var file in files) File.SetLastWriteTimeUtc(file, before);
        // The music of a song that was removed from the game. It may no longer be distributed.
        Write("baked/sounds/taken_out/song.bank", "music");
        Assert.Empty(Bake());
        Assert.Equal(files.Order(), Directory.GetFiles(Path.Combine(folder, "baked"), "*", SearchOption.AllDirectories).Order());
        Assert.All(files, file => Assert.Equal(before, File.GetLastWriteTimeUtc(file)));
    }

    /// <summary>
    /// A file can't be written on a full disk, for example. If the baker crashed then, developers would only see its exit code in the
    /// build.
    /// </summary>
    [Theory]
    [InlineData("baked/GameConfig.bytes")]
    [InlineData("baked/sounds/effects.bank")]
    [InlineData("baked/GameConfig.bytes.{0}.new")] // access is denied, as to another user's file
    public void A_file_that_cannot_be_written_is_reported_and_leaves_no_partial_file(string file)
    {
        var inTheWay = Directory.CreateDirectory(Path.Combine(folder, string.Format(file, Environment.ProcessId))).FullName;
        Assert.Contains(inTheWay, Assert.Single(Bake()).Text);
        Assert.Empty(Directory.GetFiles(folder, "*.new", SearchOption.AllDirectories));
        Directory.Delete(inTheWay);
        Assert.Empty(Bake());
    }

    void AddRow(string table, string row)
    {
        var file = $"config/GameConfig/{table}.xml";
        var path = Path.Combine(folder, file);
        Write(file, (File.Exists(path) ? File.ReadAllText(path) : $"<{table}></{table}>").Replace($"</{table}>", $"{row}</{table}>"));
    }

    /// <summary>Adds a season to the file, at the end of the first round, which has three seasons.</summary>
    void AddSeason(string row)
    {
        Regex round = new("(.*?</LiveOpsSeasonTemplate>){3}", RegexOptions.Singleline);
        Write(Seasons, round.Replace(File.ReadAllText(Path.Combine(folder, Seasons)), "$0" + row, 1));
    }

    /// <summary>
    /// Replaces the first occurrence of a text, or the whole file if the text is empty. In the text, … stands for any number, since numbers
    /// are tuned.
    /// </summary>
    void Spoil(string file, string text, string instead)
    {
        if (text != "")
        {
            var content = File.ReadAllText(Path.Combine(folder, file));
            Regex place = new(Regex.Escape(text).Replace("…", "[0-9.]+").Replace(@"\ ", @"\s+"));
            Assert.True(place.IsMatch(content),
                $"This test spoils {text} in {file}, which has changed. The content may be right: look there for"
                + " something like it, and name that in the test");
            instead = place.Replace(content, instead.Replace("$", "$$"), 1);
        }
        Write(file, instead);
    }

    void Write(string path, string text)
    {
        var file = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    static string FindContent()
    {
        var above = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(above, "content", "config")))
            above = Path.GetDirectoryName(above.TrimEnd('/'))!;
        return Path.Combine(above, "content");
    }
}
