using Kestrine.Game.Server;
using Kestrine.Online.Bridge;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Tests;

/// <summary>Simulates the library of a help desk.</summary>
public sealed class HelpDeskDouble : Component, IHelpDesk
{
    public readonly List<string> Asked = [];
    public HelpDeskRequest[] Updates = [new("r1", 2)];

    public event Action? Opened;
    public event Action? Left;
    public HelpDeskStatus Status { get; set; } = HelpDeskStatus.Initialised;
    public string CurrentLocale => "EN-GB";
    public int Language { get; private set; }
    public IReadOnlyDictionary<long, string?>? Fields { get; private set; }

    public void SetLocale(int language) => Language = language;
    public void SetPlayer(string token) => Asked.Add(token);
    public void SetHelpCentreLocale(string locale) => Asked.Add(locale);
    public void AskForUpdates(Action<IReadOnlyList<HelpDeskRequest>?> callback) => callback(Updates);
    public void SetInvisibleCustomFields(IReadOnlyDictionary<long, string?> fields) => Fields = fields;
    public void OpenSupport() => Opened?.Invoke();
    public void OpenHelpCentre() => Opened?.Invoke();
    public void Leave() => Left?.Invoke();
    public void ClearStorage() => Asked.Add("cleared");
}

public sealed class SupportTests : MenusTest
{
    sealed class Desk : IAssetFiles
    {
        public bool Has(string path) => path == "templates/tests/desk.xml";
        public byte[]? Read(string path) => Has(path) ? """<Template id="tests/desk"><HelpDeskDouble/></Template>"""u8.ToArray() : null;
    }

    PlayerSupport Support => Menus<PlayerSupport>();

    HelpDeskDouble SetUp()
    {
        Assets.Add(new Desk());
        TemplateValues.RegisterAssembly(typeof(HelpDeskDouble).Assembly);
        VantorAsset asset = new(Config.GameConfig.Root) { id = "tests/desk" };
        var roosters = Menus<PlayerSupportRoosters>();
        Config.GameConfig.UIConfig.MiscUI.Zendesk = asset;
        Routine.Start(Session<ZendeskHelper>().SetUp(roosters.AddRoosters, "token"));
        Until(() => Session<ZendeskHelper>().IsEnabled);
        return SceneObject.FindAll<HelpDeskDouble>().First();
    }

    [Fact]
    public void Each_menu_marks_a_support_answer_as_new_until_that_menu_is_opened()
    {
        var desk = SetUp();
        Assert.Equal(["token", "en-gb"], desk.Asked);
        Assert.Equal((1, 1), (Support.GetMainMenuCount(), Support.GetSubMenuCount()));

        Press(Find<CurrencyHUD>().Object, "Gear");
        Assert.Equal((0, 1), (Support.GetMainMenuCount(), Support.GetSubMenuCount()));

        var left = false;
        Support.OpenSupportPanel(() => left = true);
        Assert.Equal(0, Support.GetSubMenuCount());
        Assert.NotNull(desk.Fields);
        Assert.False(left);
        desk.Leave();
        Assert.True(left);
    }

    [Fact]
    public void The_back_key_still_works_after_a_restart_with_an_open_help_desk()
    {
        SetUp();
        Support.OpenSupportPanel(null);
        var before = SessionContext.Current;
        Session<Signal<RestartEvent>>().Dispatch(default);
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Session<ScreenManager>().RequestDialog<OptionsDialog>();
        Until(IsOpen<OptionsDialog>);
        PressBack();
        Assert.False(IsOpen<OptionsDialog>());
    }

    [Fact]
    public void The_help_desk_gets_no_creation_date_if_the_profile_has_none()
    {
        var account = Menus<PlayerSupportAccountInfo>();
        Assert.NotNull(account.CreationDate);
        Session<MyProfileTO>().morvicData!.creationTime = DateTime.UnixEpoch;
        Assert.Null(account.CreationDate);
    }

    [Theory]
    [InlineData(10)]
    [InlineData(10, ZendeskLanguage.Polish)]
    [InlineData(15, ZendeskLanguage.Polish, ZendeskLanguage.German, ZendeskLanguage.French)]
    public void The_help_desk_uses_the_first_configured_language_that_it_supports(int expected, params ZendeskLanguage[] rows)
    {
        var root = Config.GameConfig.Root;
        var player = Config.LangConfig.languages.First(language => language.transifexId == Lang.Language);
        var other = Config.LangConfig.languages.First(language => language != player);
        Config.GameConfig.ZendeskLanguageTable.Locales =
        [
            new(root) { GameLocale = other, ZendeskLanguage = ZendeskLanguage.Russian },
            .. rows.Select(row => new ZendeskLocales(root) { GameLocale = player, ZendeskLanguage = row }),
        ];
        Assert.Equal(expected, SetUp().Language);
    }

    [Fact]
    public void The_help_desk_clears_the_data_of_the_previous_player()
    {
        // When a session begins, the menus haven't loaded the help desk's library yet. So the previous player's data is cleared as soon as
        // the library is loaded.
        Session<ZendeskHelper>().ClearLocalStoredAccount();
        var desk = SetUp();
        Assert.Equal(["cleared", "token", "en-gb"], desk.Asked);
        Session<ZendeskHelper>().ClearLocalStoredAccount();
        Assert.Equal("cleared", desk.Asked[^1]);
    }

    /// <summary>The library of the store answers after a while, with an error, or never.</summary>
    [Theory]
    [InlineData(3, "", "token")]
    [InlineData(0, "no", null)]
    [InlineData(99, "", null)]
    public void The_grouping_token_is_polled_until_there_is_a_result_or_a_timeout(int polls, string error, string? expected)
    {
        var asked = 0;
        using var library = PlatformBridge.Add("vav.odozizedozez.grouping.GroupingUtils", new PlatformListener((method, _) => method switch
        {
            "doneFetchingToken" => asked++ >= polls,
            "getError" => error,
            "getToken" => "token",
            _ => null,
        }));
        var answer = "none";
        Routine.Start(GooglePlayGroupingClientController.GetGooglePlayGroupingToken("persona", token => answer = token));
        Until(() => answer != "none");
        Assert.Equal(expected, answer);
        Assert.Equal(Math.Min(polls + 1, 20), asked);
        if (expected is null) return;
        Session<Signal<SetGooglePlayGroupingToken_Event>>().Dispatch(new(expected));
        Frames(3);
    }
}
