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
    public void A_click_counts_only_once_even_if_it_is_reported_again_much_later()
    {
        Assert.True(FromMouse(Press, 100) && FromMouse(Release, 100) && FromMouse(Press, 250));
        Assert.False(FromPointer(Press, 100) || FromPointer(Release, 100) || FromPointer(Press, 250));
        Assert.True(FromMouse(Release, 310));
        Assert.False(FromPointer(Release, 310));
    }

    [Fact]
    public void The_second_report_of_a_click_counts_if_SDL_has_ignored_the_first()
    {
        FromMouse(Press, 100);
        FromMouse(Release, 102);
        FromMouse(Press, 250, isTaken: false);
        FromMouse(Release, 252, isTaken: false);
        Assert.False(FromPointer(Press, 100) || FromPointer(Release, 102));
        Assert.True(FromPointer(Press, 250) && FromPointer(Release, 252));
    }
}
