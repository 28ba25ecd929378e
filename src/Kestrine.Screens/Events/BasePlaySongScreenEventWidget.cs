using Kestrine.Screens.Home;

namespace Kestrine.Screens.Events;

/// <summary>A small widget for a running event on the home screen. A tap opens the event.</summary>
public abstract class BasePlaySongScreenEventWidget : AbstractPlaySongScreenAddon
{
    [Authored] protected UIButton btn = null!;

    protected override void OnCreated() => btn.AddListener(OnBtnClicked);

    public virtual void Setup(IBaseLiveOpsEvent evt) { }
    protected abstract void OnBtnClicked();
}
