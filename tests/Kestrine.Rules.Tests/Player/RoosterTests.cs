/*
 * Checks that queries remove matching entries from the list of new things: exact matches normally,
 * all that begin with the query if open-ended, and nothing for an empty query.
 */
namespace Kestrine.Rules.Tests.Player;

public class RoosterTests : RulesTest
{
    [Theory]
    [InlineData("b_3", false, "s_3 b_31")]
    [InlineData("b_", true, "s_3")]
    [InlineData("b_", false, "s_3 b_3 b_31")]
    [InlineData("", true, "s_3 b_3 b_31")]
    public void Whatever_was_looked_at_is_new_no_more(string query, bool openEnded, string left)
    {
        Profile.roosters = new(Root) { queryStrings = ["s_3", "b_3", "b_31"] };
        Do(new MarkSeenRooster_MorvicAudit { queries = [query, ""], openEnded = openEnded });
        Assert.Equal(left.Split(' '), Profile.roosters.queryStrings);
    }
}
