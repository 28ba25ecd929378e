/*
 * Tests the console menu, whose entries are addressed by paths with a slash between folders.
 * Entries made with Add note their mark or path in done when they run, and GetCurrentMenuLink
 * returns the labels of the folder that is open.
 */
using Quillon.UI.Console;

namespace Quillon.UI.Tests.Console;

public sealed class MenuTests
{
    readonly ZephCustomMenu menu = new();
    readonly List<string> done = [];

    void Add(string path, string? mark = null) => menu.AddButton(path, () => done.Add(mark ?? path));

    [Fact]
    public void A_menu_entry_runs_the_first_action_that_was_added_for_its_path()
    {
        Add("Cheats / Coins", "first");
        // Spaces around the slash do not count, so this is the same path as before and the first
        // action is kept.
        Add("Cheats/Coins", "second");
        Assert.True(menu.Activate("Cheats/Coins"));
        // Activating a folder succeeds but runs nothing.
        Assert.True(menu.Activate("Cheats"));
        Assert.False(menu.Activate("Cheats/Gems"));
        Assert.Equal(["first"], done);
    }

    [Fact]
    public void Removing_a_menu_path_removes_only_its_entry_and_empty_folders()
    {
        Add("Clear");
        Add("A/B/C");
        // Clear is an entry and not a folder, so there is nothing below it to remove and it must
        // stay.
        menu.Remove("Clear/x");
        menu.Remove("A/B/C");
        Assert.Equal(["Clear"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void Folders_in_the_menu_can_be_opened_and_closed()
    {
        Add("Folder/Button");
        // Folders are listed with a slash at the end. Inside one, index 0 is the way back and its
        // entries start at 1.
        menu.OnCurrentLinkClicked(0);
        Assert.Equal(["<", "Button"], menu.GetCurrentMenuLink());
        menu.OnCurrentLinkClicked(1);
        Assert.Equal(["Folder/Button"], done);
        menu.OnCurrentLinkClicked(0);
        Assert.Equal(["Folder/"], menu.GetCurrentMenuLink());
        // An index beyond the list is ignored.
        menu.OnCurrentLinkClicked(7);
        Assert.Equal(["Folder/"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void A_sorted_menu_shows_item_2_before_item_10()
    {
        menu.SetSorting(true, null);
        // Numbers are compared by value and letters without regard to case. The last number is too
        // large for a 64-bit integer, so sorting must not fail on it.
        foreach (var name in (string[])["Item 10", "item 2", "Item 1", "Item 99999999999999999999"]) Add(name);
        Assert.Equal(["Item 1", "item 2", "Item 10", "Item 99999999999999999999"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void An_enum_entry_of_the_menu_changes_to_the_next_value_when_activated()
    {
        var day = DayOfWeek.Friday;
        menu.AddEnum("Day", chosen => day = chosen, () => day);
        menu.Activate("Day");
        // Friday becomes Saturday, the last value, and then wraps round to Sunday, the first.
        menu.Activate("Day");
        Assert.Equal(["Day > Sunday"], menu.GetCurrentMenuLink());
    }
}
