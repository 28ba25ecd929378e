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
    public void An_opened_story_counts_as_read_and_its_button_opens_another_screen()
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
    public void Stories_that_change_while_their_page_opens_are_updated()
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
    public void A_link_in_a_story_can_open_another_screen_or_give_a_reward_once()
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
            CloseHomePopup();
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
    public void Home_shows_the_story_that_the_configuration_names()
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
    public void The_configuration_decides_whether_a_story_written_as_one_text_is_split_into_parts(bool inParts)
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
    public void Square_brackets_mark_tags_in_a_storys_text_but_not_in_its_title_or_buttons()
    {
        var story = Session<LiveopsNewsController>().ActiveNewsFeedStories[0];
        var written = (ContentStory)story.Story!;
        written.title = "[New] Tonight";
        written.bodyContent =
        [
            new TextNewsFeedStoryContent { text = "All [b]songs[/b]" },
            new URLButtonStoryContent { buttonText = "[Go]" },
        ];
        Session<ScreenManager>().RequestDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        Until(IsOpen<LiveopsNewsFeedDialog>);
        var shown = Find<LiveopsNewsFeedDialog>().Object.GetAllInChildren<TamberText>().Select(static label => label.Text);
        Assert.All(["[New] Tonight", "All <b>songs</b>", "[Go]"], text => Assert.Contains(text, shown));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(40, true)]
    public void A_storys_page_is_as_high_as_its_text_but_scrolls_if_the_text_is_too_long(int paragraphs, bool isScrolled)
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
    public void A_button_in_a_news_story_can_open_the_list_of_friends()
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
    public void No_popup_covers_the_screen_that_a_story_has_opened()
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
        // Waiting popups check in each frame whether they may appear, so the test needs as many frames per second as most players have.
        Time.Step = 1 / 60.0;
        Press(Find<LiveopsNewsFeedDialog>().Object, "Go");
        Until(IsOpen<ProfileScreen>);
        Frames(60);
        Assert.Equal(ScreenState.Inactive, Find<LiveopsNewsFeedDialog>().State);
        PressBack();
        Until(IsOpen<LiveopsNewsFeedDialog>);
    }

    [Fact]
    public void Text_below_a_picture_moves_down_when_the_picture_loads_late()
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
    public void Each_type_of_news_story_can_have_its_own_card_and_dialog()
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

    /// <summary>The shipped news cards only have room for a picture and a few words.</summary>
    [Fact]
    public void A_news_card_can_show_text_and_buttons_from_the_storys_title()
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
    public void A_button_in_the_title_of_a_news_story_opens_another_screen_and_closes_the_story()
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
    public void A_news_card_without_a_place_for_its_picture_shows_the_picture_among_its_sections()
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
    public void Stories_of_an_unknown_kind_are_ignored()
    {
        Config.NewsFeed.NewsFeedStories =
            [new(Config.NewsFeed.Root) { id = 99, status = NewsFeedStoryStatus.Live, endTime = DateTime.MaxValue }];
        Session<LiveopsNewsController>().RefreshNews();
        Assert.Empty(Session<LiveopsNewsController>().ActiveNewsFeedStories);
    }

    [Fact]
    public void The_game_tries_only_once_to_show_a_story_that_cannot_be_shown()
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
    public void A_video_that_cannot_be_played_becomes_a_link_if_it_is_on_the_web(bool isOnWeb)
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
