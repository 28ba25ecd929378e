using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Player;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Popups;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>Entering the menus as a player who has to choose a name first.</summary>
public sealed class CreateProfileTests : SessionTest
{
    public CreateProfileTests() => CheatUtilsAppLevel.SetNeedToSetName(true);

    void ArriveAsTester()
    {
        DeveloperRun.Begin(typeof(CreateProfileTests).Assembly);
        try
        {
            LeaveForHome();
            Until(() => SceneObject.FindAll<CreateProfileScreen>().Any());
        }
        finally { DeveloperRun.End(); }
    }

    [Fact]
    public void New_players_reach_the_home_screen_only_after_entering_an_accepted_name()
    {
        Reports reports = new(Session<DiContainer>());
        Session<IMorvicClient>().DiContainer!.Rebind<INameChangeValidator>().FromInstance(new Censor());
        ArriveAsTester();
        Until(IsOpen<CreateProfileScreen>);
        var screen = Find<CreateProfileScreen>();
        Frames(30);
        // The first press leaves the text field.
        for (var i = 0; i < 3; i++) PressBack();
        screen.SetName("A");
        Press(screen.Object, "Continue");
        Frames(30);
        Assert.Equal((true, false, false), (IsOpen<CreateProfileScreen>(), IsHome(), Find<CurrencyHUD>().IsVisible));

        screen.SetName("Rude");
        Press(screen.Object, "Continue");
        Until(() => FindOpen<PopupScreen>() && IsOpen<CreateProfileScreen>());
        PressBack();
        Until(() => !FindOpen<PopupScreen>() && IsOpen<CreateProfileScreen>());
        Assert.True(string.IsNullOrEmpty(Session<UserBasicInfo>().Name));

        screen.SetName("Ada");
        screen.ContinueButtonClicked();
        screen.ContinueButtonClicked();
        Until(IsHome);
        Assert.Equal(("Ada", true), (Session<UserBasicInfo>().Name, Find<CurrencyHUD>().IsVisible));
        Assert.Single(reports.Of("tutorial.progress"), static report => Equals(report.Get("tutorial_phase_id"), 45));
    }

    [Theory]
    [InlineData("Star ", "Star")]
    [InlineData("", null)]
    public void In_marketing_mode_the_configured_player_name_is_entered_if_it_is_valid(string configured, string? taken)
    {
        Config.GameConfig.MarketingAutoRunner.UserName = configured;
        AppConfig.AppStartup = AppConfig.AppStartupType.Marketing;
        try
        {
            ArriveAsTester();
            Until(taken == null ? IsOpen<CreateProfileScreen> : IsHome);
            Assert.Equal(taken ?? "", Session<UserBasicInfo>().Name ?? "");
        }
        finally { AppConfig.AppStartup = AppConfig.AppStartupType.Default; }
    }

    [Fact]
    public void Ordinary_players_are_never_asked_for_a_name()
    {
        LeaveForHome();
        Until(IsHome);
        Assert.Empty(SceneObject.FindAll<CreateProfileScreen>());
    }

    sealed class Censor : INameChangeValidator
    {
        public bool IsNameAllowed(string newName) => newName != "Rude";
    }
}
