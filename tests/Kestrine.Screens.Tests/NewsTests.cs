using Kestrine.Game.News;
using Kestrine.Model.App;
using Kestrine.Model.News;
using Kestrine.Model.Requirements;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Player;

namespace Kestrine.Screens.Tests;

public sealed class NewsTests : MenusTest
{
    DateTime Now => Session<KestrineTime>().Timestamp;

    MultiImageTextStory Story(uint id, int order, bool popup = false) => new(Config.NewsFeed.Root)
    {
        id = id, order = order, popup = popup, title = "Story " + id, content = "For [clide]", status = NewsFeedStoryStatus.Live,
        startTime = Now.AddDays(-1), endTime = Now.AddDays(1),
    };

    LiveopsNewsController Show(params NewsFeedStory[] stories)
    {
        Config.NewsFeed.NewsFeedStories = stories;
        Config.GameConfig.NewsFeedConfig.NewsActiveRequirement = new() { requirement = new RequirementTemplate { id = "news" } };
        Session<LiveopsNewsController>().RefreshNews();
        return Session<LiveopsNewsController>();
    }

    [Fact]
    public void Stories_of_today_are_shown_until_they_are_read()
    {
        var (over, early, draft) = (Story(4, 9), Story(5, 9), Story(6, 9));
        (over.endTime, early.startTime, draft.status) = (Now.AddSeconds(-1), Now.AddHours(1), NewsFeedStoryStatus.Draft);
        var news = Show(Story(1, 1, popup: true), Story(2, 3, popup: true), Story(3, 2), over, early, draft);
        Assert.Equal([2u, 3, 1], news.ActiveNewsFeedStories.Select(info => info.Story!.id));
        Assert.Equal(3, news.NewStoryCount);
        Assert.Equal("For " + Session<IMorvicPlayerData>().Clide, ((MultiImageTextStory)news.ActiveNewsFeedStories[0].Story!).content);
        Assert.Equal("For [clide]", ((MultiImageTextStory)Config.NewsFeed.NewsFeedStories[1]).content);

        news.SetNewsFeedStorySeen(news.GetNewsFeedToPopup()!);
        Assert.Equal((2, 2u), (news.NewStoryCount, news.GetNewsFeedToPopup()!.Story!.id));
        news.RefreshNews();
        Assert.Equal(2, news.NewStoryCount);

        // What is remembered of a story goes with it.
        Assert.True(Session<UserRoosters>().Contains(new("lns_1", false)));
        Show(Story(2, 3));
        Assert.False(Session<UserRoosters>().Contains(new("lns_1", false)));
        Assert.Equal(["lnd_2"], Session<UserRoosters>().StringDates.Select(item => item.key).Where(key => key.StartsWith("lnd_")));
    }

    [Fact]
    public void Links_in_a_text_become_buttons_and_videos()
    {
        const string Link = "<style=\"Link\"><link=\"https://a.example\">", End = "</link></style>";
        string Read(string text) => string.Join(" | ", LiveopsNewsFeedContentStoryUtils.ConvertTextIntoStoryContent(text, Config.Root).Select(part => part switch
        {
            TextNewsFeedStoryContent plain => plain.text,
            URLButtonStoryContent button => $"[{button.buttonText} {button.url}]",
            StreamableVideoNewsFeedStoryContent video => $"[{video.width}x{video.height}]",
            _ => "?",
        }));
        Assert.Equal("", Read(""));
        Assert.Equal("One | [Go https://a.example] | Two", Read($"One\n{Link}[button]Go{End}\nTwo"));
        Assert.Equal("See | [16x9]", Read($"See\n{Link}[video?width=16,height=9]{End}"));
        Assert.Equal("See", Read($"See\n{Link}[video?width=16]{End}"));
        Assert.Equal($"A {Link}word{End} in it", Read($"A {Link}word{End} in it"));
    }
}
