/*
 * Changes an InterfaceList inside its own foreach loop: removed entries are skipped at once, while
 * an added one is first seen by the next enumeration.
 */
namespace Quillon.Framework.Tests.Bindory;

public sealed class InterfaceListTests
{
    [Fact]
    public void Listeners_can_be_added_and_removed_during_an_enumeration()
    {
        InterfaceList<string> list = new();
        foreach (var name in new[] { "a", "b", "c", "b" })
            list.Add(name);
        List<string> heard = [];
        void Walk()
        {
            foreach (var name in list)
            {
                heard.Add(name);
                if (name != "a") continue;
                list.Remove("a");
                // One call removes both "b" entries, and "c" between them must still be visited.
                list.Remove("b");
                list.Add("d");
            }
        }
        Walk();
        Assert.Equal(["a", "c"], heard);
        heard.Clear();
        Walk();
        Assert.Equal(["c", "d"], heard);
    }
}
