using Kestrine.Game.News;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

public sealed class NewsTests : MenusTest
{
    [Fact]
    public void The_news_badge_stays_empty_for_new_players()
    {
        var badge = Menus<IMenuTabBadge[]>().OfType<NewsBadge>().Single();
        Assert.Equal(0, badge.Count);
        Set(Config.GameConfig.CommonCurrencies.StarsCurrency, StarsOf("milestone-2"));
        Assert.NotEqual(0, badge.Count);
    }

    [Fact]
    public void A_story_that_was_opened_is_read_and_leads_to_what_it_is_about()
    {
        var news = Session<LiveopsNewsController>();
        Config.NewsFeed.NewsFeedStories = [Config.NewsFeed.NewsFeedStories.Single(static story => story.title == "news-welcome")];
        news.RefreshNews();
        Assert.Equal((1, 1), (news.ActiveNewsFeedStories.Count, news.NewStoryCount));
        Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Social));
        Until(IsOpen<SocialScreen>);
        var age = Find<SocialScreen>().GetInChildren<TimeSinceElement>()!.Object.Get<TamberText>()!;
        Assert.Equal("Today", age.Text);
        Time.UtcNow += TimeSpan.FromHours(30);
        Engine.Frame();
        Assert.Equal("1d ago", age.Text);
        Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>()!.GetInChildren<UIButton>()!.OnTapped();
        Until(IsOpen<LiveopsNewsFeedDialog>);
        Assert.Equal(0, news.NewStoryCount);
        news.RefreshNews();
        Assert.Equal(0, news.NewStoryCount);
        Press(Find<LiveopsNewsFeedDialog>().Object, "Go");
        Until(() => IsOpen<ProfileScreen>() && Find<ProfileScreen>().StartMilestoneScreen!.Object.Active);
    }

    [Fact]
    public void Stories_that_change_while_their_page_comes_in_are_shown()
    {
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Social);
        Until(() => Find<SocialScreen>() is { State: ScreenState.TransitioningIn });
        Frames(1);
        Config.NewsFeed.NewsFeedStories = [];
        Session<LiveopsNewsController>().RefreshNews();
        Until(IsOpen<SocialScreen>);
        Assert.Null(Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>());
    }

    [Fact]
    public void A_link_in_a_story_leads_elsewhere_in_the_game_or_gives_what_it_promises_once()
    {
        LiveopsNewsFeedDialog Open(string url)
        {
            var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
            ((ContentStory)story.Story!).bodyContent = [new URLButtonStoryContent { buttonText = "Go on", url = url }];
            Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
            Until(IsOpen<LiveopsNewsFeedDialog>);
            return Find<LiveopsNewsFeedDialog>();
        }

        Menus<MainMenuController>().Open(MainMenuModel.Tab.Social);
        Until(IsOpen<SocialScreen>);
        var gift = Open("deeplinkreward:encore").GetInChildren<LiveopsNewsFeedSectionElement_ActionButton>()!.GetInChildren<UIButton>()!;
        Assert.True(gift.Interactable);
        gift.OnTapped();
        Assert.False(gift.Interactable);
        PressBack();
        Until(IsOpen<SocialScreen>);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(IsOpen<PromoRewardClaimDialog>);
        Press(Find<PromoRewardClaimDialog>().Object, "Claim");
        Until(() =>
        {
            GoOn();
            return IsHome();
        });
        Assert.False(Open("deeplinkreward:encore")
            .GetInChildren<LiveopsNewsFeedSectionElement_ActionButton>()!.GetInChildren<UIButton>()!.Interactable);
        PressBack();
        Until(IsHome);

        Press(Open("action:GotoShop").Object, "Go");
        Until(IsOpen<ShopScreen>);
    }

    [Fact]
    public void Home_shows_the_story_that_the_configuration_wants_there()
    {
        var game = Config.GameConfig;
        var widget = Find<PlaySongScreen>().GetInChildren<NewsFeedWidget>()!;
        Session<LiveopsNewsController>().RefreshNews();
        Assert.False(widget.Object.Children[0].Active);
        game.FeatureFlags.NewsFeedHudWidgetEnabled = game.FeatureFlagGroups.First(static group => group.id == "on");
        game.NewsFeedConfig.NewsFeedsToShowOnHUD =
            [new(game.Root) { NewsFeedId = Session<LiveopsNewsController>().ActiveNewsFeedStories[0].Story!.id }];
        Session<LiveopsNewsController>().RefreshNews();
        Assert.True(widget.Object.Children[0].Active);
        Press(widget.Object, "Open");
        Until(IsOpen<LiveopsNewsFeedDialog>);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_story_written_as_one_text_is_shown_in_parts_or_as_it_is(bool inParts)
    {
        if (!inParts) Config.GameConfig.FeatureFlags.ConvertNewsfeedsToContentStories = null;
        Config.NewsFeed.NewsFeedStories = [new MultiImageTextStory(Config.NewsFeed.Root)
        {
            id = 99, status = NewsFeedStoryStatus.Live, endTime = DateTime.MaxValue, title = "Tonight", requirements = [],
            image = new() { id = "journey/cellar" },
            content = "All [b]songs[/b] at once.\n<style=\"Link\"><link=\"action:GotoShop\">[button]To the shop</link></style>",
        }];
        Session<LiveopsNewsController>().RefreshNews();
        Session<ScreenManager>()
            .RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(Session<LiveopsNewsController>().ActiveNewsFeedStories[0]));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        var parts = Find<LiveopsNewsFeedDialog>().Object.GetAllInChildren<LiveopsNewsFeedSectionElement>();
        Assert.Single(parts.OfType<LiveopsNewsFeedSectionElement_Text>());
        Assert.Equal(inParts ? 2 : 1, parts.Length);
        if (!inParts) return;
        Press(parts.OfType<LiveopsNewsFeedSectionElement_ActionButton>().Single().Object, "Go");
        Until(IsOpen<ShopScreen>);
    }

    [Fact]
    public void Square_brackets_are_tags_only_in_a_storys_own_text()
    {
        var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        var written = (ContentStory)story.Story!;
        written.title = "[New] Tonight";
        written.bodyContent = [new TextNewsFeedStoryContent { text = "All [b]songs[/b]" }, new URLButtonStoryContent { buttonText = "[Go]" }];
        Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        var shown = Find<LiveopsNewsFeedDialog>().Object.GetAllInChildren<TamberText>().Select(static label => label.Text);
        Assert.All(["[New] Tonight", "All <b>songs</b>", "[Go]"], text => Assert.Contains(text, shown));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(40, true)]
    public void A_story_takes_the_room_that_it_needs(int paragraphs, bool isScrolled)
    {
        var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        ((ContentStory)story.Story!).bodyContent =
            [.. Enumerable.Range(0, paragraphs).Select(static _ => new TextNewsFeedStoryContent { text = "Tonight we play." })];
        Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        var page = Find<LiveopsNewsFeedDialog>().GetInChildren<ScrollView>()!;
        if (isScrolled) Assert.InRange(page.Content!.Height, page.Window.Height + 100, float.MaxValue);
        else Assert.Equal(page.Content!.Height, page.Window.Height, 1f);
    }

    [Fact]
    public void A_story_can_lead_to_the_players_friends()
    {
        Config.GameConfig.Config.FriendListEnabled = [new DeviceFilter()];
        var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        ((ContentStory)story.Story!).bodyContent = [new ActionButtonNewsFeedStoryContent { action = "GotoSocial_Friends" }];
        Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        Press(Find<LiveopsNewsFeedDialog>().Object, "Go");
        Until(() => IsOpen<SocialScreen>() && Find<SocialScreen>().Object.Find("Friends")!.Active);
    }

    [Fact]
    public void Nothing_covers_what_a_story_leads_to()
    {
        var root = Config.NewsFeed.Root;
        Config.NewsFeed.NewsFeedStories = [.. new uint[] { 98, 99 }.Select(id => new ContentStory(root)
        {
            id = id, status = NewsFeedStoryStatus.Live, endTime = DateTime.MaxValue, popup = true,
            bodyContent = [new ActionButtonNewsFeedStoryContent(root) { action = "GotoProfile_Stats" }],
        })];
        Session<LiveopsNewsController>().RefreshNews();
        Menus<HomePopups>().ShowIfNotAlready();
        Until(IsOpen<LiveopsNewsFeedDialog>);
        // Waiting popups check in each frame whether they may appear, and most players have more frames per second than these tests.
        Time.Step = 1 / 60.0;
        Press(Find<LiveopsNewsFeedDialog>().Object, "Go");
        Until(IsOpen<ProfileScreen>);
        Frames(60);
        Assert.Equal(ScreenState.Inactive, Find<LiveopsNewsFeedDialog>().State);
        PressBack();
        Until(IsOpen<LiveopsNewsFeedDialog>);
    }

    [Fact]
    public void What_stands_below_a_picture_makes_room_when_that_comes_late()
    {
        var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        ((ContentStory)story.Story!).bodyContent =
        [
            new StreamableImageNewsFeedStoryContent { image = new() { id = "journey/rooftop" } },
            new TextNewsFeedStoryContent { text = "Below" }, new StreamableImageNewsFeedStoryContent { image = new() { id = "none" } },
            new TextNewsFeedStoryContent { text = "The end" },
        ];
        Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        var picture = Find<LiveopsNewsFeedDialog>().Object.GetAllInChildren<LiveopsNewsFeedSectionElement_StreamableImage>().Single()
            .GetInChildren<RawImage>()!;
        Until(() => picture.Texture);
        Engine.Frame();
        var parts = Find<LiveopsNewsFeedDialog>().Object.GetAllInChildren<LiveopsNewsFeedSectionElement>()
            .Select(static part => part.Rect.ScreenArea).ToList();
        Assert.Equal((float)picture.Texture!.Height / picture.Texture.Width, parts[0].Height / parts[0].Width, 0.01f);
        Assert.Equal(3, parts.Count);
        Assert.All(parts.Zip(parts.Skip(1)), static pair => Assert.True(pair.First.Min.Y > pair.Second.Max.Y));
    }

    [Fact]
    public void A_kind_of_story_can_have_a_card_and_a_dialog_of_its_own()
    {
        Config.GameConfig.NewsFeedConfig.LiveopsContentNewsFeedTemplates = new()
        {
            feedPrefab = new() { id = "screens/news/story_card" }, popupPrefab = new() { id = "screens/news/story_dialog" },
        };
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Social);
        Until(() => IsOpen<SocialScreen>() && Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>());
        var card = Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>()!;
        Assert.Equal("story_card", card.Object.Name);
        card.GetInChildren<UIButton>()!.OnTapped();
        Until(() => FindOwn() is { State: ScreenState.Active });
        Assert.Null(Find<LiveopsNewsFeedDialog>());
        PressBack();
        Until(() => FindOwn() == null);

        LiveopsNewsFeedDialog? FindOwn() => Session<GameCanvas>().Object.GetInChildren<LiveopsNewsFeedDialog>();
    }

    /// <summary>The shipped cards have room for a picture and a few words.</summary>
    [Fact]
    public void A_card_can_show_all_that_goes_with_a_storys_title()
    {
        Assets.Provide("test/card", Template.Parse("test/card", """
            <Template id="test/card" extends="screens/news/story_card">
              <Set on="." LiveOpsNewsFeedElement.titleSections="#Sections"/>
              <Object name="Sections"><ContentStoryNewsFeedSectionsElement bodyTextPrefab="@screens/news/text"
                streamableImageSectionPrefab="@screens/news/image" videoPrefab="@screens/news/video"
                actionButtonPrefab="@screens/news/button"/></Object>
            </Template>
            """));
        Config.GameConfig.NewsFeedConfig.LiveopsContentNewsFeedTemplates = new() { feedPrefab = new() { id = "test/card" } };
        var story = (ContentStory)Session<LiveopsNewsController>().ActiveNewsFeedStories[0].Story!;
        story.titleContent =
        [
            .. story.titleContent, new TextNewsFeedStoryContent { text = "Tonight" },
            new ActionButtonNewsFeedStoryContent { action = "GotoShop" },
        ];
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Social);
        Until(() => IsOpen<SocialScreen>() && Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>());
        // The card already shows the story's picture in its background.
        Assert.Equal([typeof(LiveopsNewsFeedSectionElement_Text), typeof(LiveopsNewsFeedSectionElement_ActionButton)],
            Find<SocialScreen>().Object.GetAllInChildren<LiveopsNewsFeedSectionElement>().Select(static part => part.GetType()));
        Press(Find<SocialScreen>().Object, "Go");
        Until(IsOpen<ShopScreen>);
    }

    [Fact]
    public void A_button_that_goes_with_the_title_closes_the_story_and_a_column_keeps_its_own_parts()
    {
        Assets.Provide("test/story", Template.Parse("test/story", """
            <Template id="test/story" extends="screens/dialog">
              <LiveopsNewsFeedDialog newsFeedElement="#."/><LiveOpsNewsFeedElement titleSections="#Sections"/>
              <Object name="Sections"><ContentStoryNewsFeedSectionsElement actionButtonPrefab="@screens/news/button"/>
                <Object name="Ornament"/>
              </Object>
            </Template>
            """));
        Config.GameConfig.NewsFeedConfig.LiveopsContentNewsFeedTemplates = new() { popupPrefab = new() { id = "test/story" } };
        var info = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        ((ContentStory)info.Story!).titleContent = [new ActionButtonNewsFeedStoryContent { action = "GotoShop" }];
        Menus<NewsDialogs>().Open(info);
        Until(() => SceneObject.FindAll<LiveopsNewsFeedDialog>() is [{ State: ScreenState.Active }]);
        var story = SceneObject.FindAll<LiveopsNewsFeedDialog>()[0];
        Assert.NotNull(story.Object.Find("Sections/Ornament"));
        Press(story.Object, "Go");
        Until(() => !story && IsOpen<ShopScreen>());
    }

    [Fact]
    public void A_card_without_a_place_for_the_picture_shows_it_among_its_sections()
    {
        Assets.Provide("test/plain_card", Template.Parse("test/plain_card", """
            <Template id="test/plain_card" size="900 600">
              <LiveOpsNewsFeedElement titleSections="#Sections"/>
              <Object name="Sections" at="fill">
                <ContentStoryNewsFeedSectionsElement bodyTextPrefab="@screens/news/text"
                  streamableImageSectionPrefab="@screens/news/image"/>
              </Object>
            </Template>
            """));
        Config.GameConfig.NewsFeedConfig.LiveopsContentNewsFeedTemplates = new() { feedPrefab = new() { id = "test/plain_card" } };
        var info = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        ((ContentStory)info.Story!).titleContent =
            [new StreamableImageNewsFeedStoryContent { image = info.FeedImage }, new TextNewsFeedStoryContent { text = "Tonight" }];
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Social);
        Until(() => IsOpen<SocialScreen>() && Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>());
        var card = Find<SocialScreen>().GetInChildren<LiveOpsNewsFeedElement>()!;
        var sections = card.Object.GetAllInChildren<LiveopsNewsFeedSectionElement>();
        Assert.Equal([false, true], sections.Select(static part => part is LiveopsNewsFeedSectionElement_Text));
    }

    [Fact]
    public void A_kind_of_story_that_this_game_doesnt_know_isnt_there()
    {
        Config.NewsFeed.NewsFeedStories =
            [new(Config.NewsFeed.Root) { id = 99, status = NewsFeedStoryStatus.Live, endTime = DateTime.MaxValue }];
        Session<LiveopsNewsController>().RefreshNews();
        Assert.Empty(Session<LiveopsNewsController>().ActiveNewsFeedStories);
    }

    [Fact]
    public void A_story_that_cannot_be_shown_is_tried_only_once()
    {
        var news = Session<LiveopsNewsController>();
        news.ActiveNewsFeedStories[0].ShouldPopup = true;
        Session<ScreenManager>().RemoveScreenConfig(typeof(LiveopsNewsFeedDialog));
        NewsPopup popup = new(news, Menus<NewsDialogs>());
        var showing = Routine.Start(popup.TryShow()!);
        Until(() => showing.IsDone);
        Assert.Null(popup.TryShow());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_film_that_cant_be_shown_is_a_link_if_it_lies_on_the_web(bool isOnWeb)
    {
        using WebFiles web = new();
        var film = Menus<VantorFactory>().InstantiateFromPrefab<LiveopsNewsFeedSectionElement>(
            Assets.Load<Vantor.Templates.Template>("screens/news/video")!.Original, Session<GameCanvas>().TopLayer.Object)!;
        var url = (isOnWeb ? web.Address : "") + "film.mp4";
        film.SetupForContent(new StreamableVideoNewsFeedStoryContent { url = url }, static () => { });
        Until(() => film.Get<VideoPlayerElement>()!.State == VideoPlayerElementState.BrokenVideo);

        Assert.Equal(isOnWeb, film.GetInChildren<UIButton>() != null);
        Press(film.Object, "Link");
        Assert.Equal(isOnWeb ? [url] : [], ((Vantor.Platforms.HeadlessPlatform)Engine.Platform).OpenedAddresses);
    }
}
