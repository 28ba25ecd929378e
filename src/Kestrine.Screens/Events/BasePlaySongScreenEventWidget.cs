using Kestrine.Screens.Home;

namespace Kestrine.Screens.Events;

/// <summary>A running event at home: small, and a tap leads there.</summary>
public abstract class BasePlaySongScreenEventWidget : AbstractPlaySongScreenAddon
{
    [Authored] protected UIButton btn = null!;

    protected override void OnCreated() => btn.AddListener(OnBtnClicked);

    public virtual void Setup(IBaseLiveOpsEvent evt) { }
    protected abstract void OnBtnClicked();
}
