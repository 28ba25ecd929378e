using Quillon.UI.Console;

namespace Quillon.UI.Tests.Console;

public sealed class MenuTests
{
    readonly ZephCustomMenu menu = new();
    readonly List<string> done = [];

    void Add(string path, string? mark = null) => menu.AddButton(path, () => done.Add(mark ?? path));

    [Fact]
    public void A_menu_path_runs_the_action_that_was_added_there_first()
    {
        Add("Cheats / Coins", "first");
        Add("Cheats/Coins", "second");
        Assert.True(menu.Activate("Cheats/Coins"));
        Assert.True(menu.Activate("Cheats"));
        Assert.False(menu.Activate("Cheats/Gems"));
        Assert.Equal(["first"], done);
    }

    [Fact]
    public void Only_the_whole_path_is_removed_with_the_folders_that_it_leaves_empty()
    {
        Add("Clear");
        Add("A/B/C");
        menu.Remove("Clear/x");
        menu.Remove("A/B/C");
        Assert.Equal(["Clear"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void Pages_lead_down_and_back()
    {
        Add("Folder/Button");
        menu.OnCurrentLinkClicked(0);
        Assert.Equal(["<", "Button"], menu.GetCurrentMenuLink());
        menu.OnCurrentLinkClicked(1);
        Assert.Equal(["Folder/Button"], done);
        menu.OnCurrentLinkClicked(0);
        Assert.Equal(["Folder/"], menu.GetCurrentMenuLink());
        menu.OnCurrentLinkClicked(7);
        Assert.Equal(["Folder/"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void Numbers_are_sorted_by_size()
    {
        menu.SetSorting(true, null);
        foreach (var name in (string[])["Item 10", "item 2", "Item 1", "Item 99999999999999999999"]) Add(name);
        Assert.Equal(["Item 1", "item 2", "Item 10", "Item 99999999999999999999"], menu.GetCurrentMenuLink());
    }

    [Fact]
    public void Activating_an_enum_entry_chooses_its_next_value()
    {
        var day = DayOfWeek.Friday;
        menu.AddEnum("Day", chosen => day = chosen, () => day);
        menu.Activate("Day");
        menu.Activate("Day");
        Assert.Equal(["Day > Sunday"], menu.GetCurrentMenuLink());
    }
}
