using Vantor.Desktop;

namespace Vantor.Tests.Desktop;

public sealed class DuplicateClicksTests
{
    const int Press = 4, Release = 5;

    readonly DuplicateClicks clicks = new();

    bool FromMouse(int kind, nuint time, bool isTaken = true)
    {
        var isNew = clicks.IsNew(kind, time, isFromMouse: true);
        if (isTaken) clicks.Take();
        return isNew;
    }

    bool FromPointer(int kind, nuint time) => clicks.IsNew(kind, time, isFromMouse: false);

    [Fact]
    public void A_click_counts_once_however_late_the_window_manager_lets_it_through()
    {
        Assert.True(FromMouse(Press, 100) && FromMouse(Release, 100) && FromMouse(Press, 250));
        Assert.False(FromPointer(Press, 100) || FromPointer(Release, 100) || FromPointer(Press, 250));
        Assert.True(FromMouse(Release, 310));
        Assert.False(FromPointer(Release, 310));
    }

    [Fact]
    public void A_click_ignored_from_the_mouse_is_taken_from_the_pointer()
    {
        FromMouse(Press, 100);
        FromMouse(Release, 102);
        FromMouse(Press, 250, isTaken: false);
        FromMouse(Release, 252, isTaken: false);
        Assert.False(FromPointer(Press, 100) || FromPointer(Release, 102));
        Assert.True(FromPointer(Press, 250) && FromPointer(Release, 252));
    }
}
