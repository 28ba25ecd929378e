/*
 * Models the news feed as a table of stories, each with a time window, a sort number and content
 * that depends on its kind. ActiveNewsFeedStories keeps the stories whose window contains the
 * given time and sorts them with NewsFeedOrder. The simpler kinds hold their text and images in
 * fixed fields, while ContentStory builds its title and body from lists of
 * BaseNewsFeedStoryContent blocks. A Kind number tells the types of one family apart, so stories
 * and content blocks can both use 2 to 5.
 */
namespace Kestrine.Model.News;

public enum NewsFeedStoryStatus : byte { Draft, Live }

/// <summary>Where a news story's button can lead. A story's button1Action is the name of one of these values.</summary>
public enum NewsfeedActionButtonAction : ushort
{
    /// <summary>
    /// Stories refer to these values by name, so renaming one breaks the stories that still carry
    /// the old name.
    /// </summary>
    GotoShop, GotoCustomisation, GotoCustomisation_Skins, GotoCustomisation_Emoji, GotoCustomisation_Avatar, GotoCustomisation_CallingCards,
    GotoHome, GotoEvents, GotoEvents_Totaliser, GotoEvents_Leaderboard, GotoSocial, GotoSocial_Activity, GotoSocial_Friends,
    GotoSocial_Newsfeed, GotoProfile_Journey, GotoProfile_Stats, GotoSeason,
}

[Family]
public partial class NewsFeedStory : TesselItem
{
    /// <summary>
    /// Field numbers need to be unique only within their own class: ThemedTextStory uses 3 again
    /// for headerColor.
    /// </summary>
    [F(3, Always)] public uint id;
    [F(4, Always)] public string viewType;
    /// <summary>
    /// Inclusive: the story is active from this very moment. It also breaks ties, as of two stories
    /// with the same order the one that starts later comes first.
    /// </summary>
    [F(5)] public partial DateTime startTime { get; set; }
    /// <summary>
    /// Exclusive: a story from 10:00 to 12:00 is active at 10:00 but no longer at 12:00. If both
    /// times are equal, it is returned only with debug.
    /// </summary>
    [F(6)] public partial DateTime endTime { get; set; }
    [F(7)] public bool popup;
    /// <summary>The story's position in the feed. Stories with higher numbers come first.</summary>
    [F(8)] public int order;
    [F(10)] public StreamableImage? image;
    [F(11, Always)] public string title;
    [F(12)] public Localisation? localisation;
    [F(13, Always)] public NewsFeedStoryStatus status;
}

[Kind(2)]
public partial class ThemedTextStory : NewsFeedStory
{
    [F(1, Always)] public string shortTagLine;
    [F(2, Always)] public string content;
    [F(3, Always)] public string headerColor;
    [F(4)] public string[] requirements;
}

[Kind(3)]
public partial class PictureStory : NewsFeedStory
{
    [F(1, Always)] public string button1Text;
    [F(2, Always)] public string button1Action;
}

[Kind(4)]
public partial class MultiImageTextStory : NewsFeedStory
{
    [F(1)] public string content;
    [F(2)] public string[] requirements;
    [F(3)] public StreamableImage? secondaryImage;
}

[Kind(5)]
public partial class ContentStory : NewsFeedStory
{
    /// <summary>
    /// Blocks of different kinds can be mixed here, so code that shows them has to check the type
    /// of each element.
    /// </summary>
    [F(1)] public BaseNewsFeedStoryContent[] titleContent;
    [F(2)] public BaseNewsFeedStoryContent[] bodyContent;
    [F(3)] public string[] requirements;
}

[Family]
public partial class BaseNewsFeedStoryContent : TesselItem
{
    [F(3, Always)] public uint id;
}

[Kind(2)]
public partial class StreamableImageNewsFeedStoryContent : BaseNewsFeedStoryContent
{
    [F(1)] public StreamableImage? image;
}

[Kind(3)]
public partial class TextNewsFeedStoryContent : BaseNewsFeedStoryContent
{
    [F(1)] public string text;
}

[Kind(4)]
public partial class GenericNewsFeedStoryContent : BaseNewsFeedStoryContent
{
    /// <summary>
    /// Values are grouped by type, so an index counts only within its own array: with one string
    /// and the ints 5 and 7, the 7 is ints[1].
    /// </summary>
    [F(1)] public int typeInt;
    [F(2)] public string typeString;
    [F(3)] public string[] strings;
    [F(4)] public int[] ints;
    [F(5)] public float[] floats;
    [F(6)] public bool[] bools;
    [F(7)] public long[] longs;
}

[Kind(5)]
public partial class URLButtonStoryContent : BaseNewsFeedStoryContent
{
    [F(1)] public string buttonText;
    [F(2)] public string url;
}

[Kind(6)]
public partial class StreamableVideoNewsFeedStoryContent : BaseNewsFeedStoryContent
{
    [F(1)] public string url;
    [F(2)] public int width;
    [F(3)] public int height;
}

[Kind(7)]
public partial class ActionButtonNewsFeedStoryContent : BaseNewsFeedStoryContent
{
    [F(1)] public string buttonText;
    [F(2)] public string action;
}

[Database]
public partial class NewsFeed : TesselDatabase
{
    /// <summary>
    /// Kept in stored order. ActiveNewsFeedStories sorts into a new list and leaves this array as
    /// it is.
    /// </summary>
    [Table(1)] public NewsFeedStory[] NewsFeedStories;
    [F(100)] public string version;
    [F(101, Always)] public int nextStoryId;
}
