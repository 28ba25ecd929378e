/*
 * Checks the profile's lists of new and seen items, changed through commands as in the game: exact
 * and prefix matching, and the limits on their length.
 */
namespace Kestrine.Rules.Tests.Tools;

public class RoosterTests : RulesTest
{
    /// <summary>
    /// A closed query removes the exact marker, so "b_3" leaves "b_31". An open one removes what
    /// starts with it. An empty query removes nothing, although it is a prefix of every marker.
    /// </summary>
    [Theory]
    [InlineData("b_3", false, "s_3 b_31")]
    [InlineData("b_", true, "s_3")]
    [InlineData("b_", false, "s_3 b_3 b_31")]
    [InlineData("", true, "s_3 b_3 b_31")]
    public void Items_marked_as_seen_are_no_longer_new(string query, bool openEnded, string left)
    {
        Profile.roosters = new(Root) { queryStrings = ["s_3", "b_3", "b_31"] };
        Do(new MarkSeenRooster_MorvicAudit { queries = [query, ""], openEnded = openEnded });
        Assert.Equal(left.Split(' '), Profile.roosters.queryStrings);
    }

    /// <summary>
    /// The lists of markers and of dates have a maximum length. The oldest entries are dropped, so that there can always be new ones.
    /// </summary>
    [Fact]
    public void The_oldest_entries_are_dropped_when_a_list_of_new_or_seen_items_is_full()
    {
        for (var i = 0; i < 150; i++)
        {
            Do(new AddRooster_MorvicAudit { query = "s_" + i });
            Do(new MarkSeenStringDatedRooster_MorvicAudit { key = "sf_" + i, date = Now.AddDays(i) });
            // Gives the first key a later date, so that it is no longer the oldest although it
            // stays first in the list.
            if (i == 100) Do(new MarkSeenStringDatedRooster_MorvicAudit { key = "sf_0", date = Now.AddDays(1000) });
        }
        Assert.Equal((100, "s_50"), (Profile.roosters!.queryStrings.Count, Profile.roosters.queryStrings[0]));
        // Dates are dropped by age, not by position: sf_0 survives, and sf_1 to sf_49 are gone.
        Assert.Equal((101, "sf_0", "sf_50"),
            (Profile.roosters.stringdates.Count, Profile.roosters.stringdates[0].key, Profile.roosters.stringdates[1].key));
        Do(new RemoveSeenStringDatedRooster_MorvicAudit { query = "sf_", openEnded = true });
        Assert.Empty(Profile.roosters.stringdates);
    }
}
