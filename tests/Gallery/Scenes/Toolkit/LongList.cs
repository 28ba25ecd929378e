/*
 * Drives a FlowListScroll through injected touches and then through a call to ScrollToListItem.
 * Build instantiates the list and makes one row by hand, which Filler takes as its prefab. Filler
 * gives the number of rows and fills an item for an index, and Row shows the item's text. Update
 * follows the time: drag, release, then the glide.
 */
using Quillon.UI.Lists;

namespace Gallery.Scenes.Toolkit;

/// <summary>
/// A list of ten thousand rows of different heights. A finger flings it, and then it scrolls by itself to a row in the middle.
/// </summary>
public sealed class LongList : GalleryScene
{
    FlowListScroll list = null!;
    /// <summary>
    /// Set once the glide starts, so that later updates do not start it again.
    /// </summary>
    bool isGliding;

    public override float Duration => 3.2f;

    public override void Build()
    {
        var canvas = Interface.AddCanvas(new(720, 1280));
        Interface.AddImage(canvas, "Ground", 0, 0, 720, 1280, Interface.Dark);
        this.list = Vantor.Templates.Template.Parse("list", """
            <Template id="list" at="fill">
              <Image color="#00000000"/>
              <FlowListScroll content="#Content" spacing="16" padding="0 0 30 30" stretchToFillSideways="true"/>
              <Object name="Content" at="fill"/>
            </Template>
            """).Instantiate(canvas.Object, o =>
        {
            // This row is the pattern for the list's items. It is built under Content, and its
            // label is handed to Row before Filler gets it.
            var row = Interface.Add(o.Find("Content")!.Rect!, "Row", 0, 0, 720, 120);
            Interface.AddImage(row, "Panel", 30, 0, 660, 120, Interface.Panel, Interface.Round).Rect.Fill(30, 0, 30);
            var label = Interface.AddLabel(row, "", 40, Interface.Porcelain);
            o.Add<Filler>(f => f.Template = row.Object.Add<Row>(r => r.Label = label));
        }).Get<FlowListScroll>()!;
    }

    public override void Update(float time)
    {
        // The finger moves 1200 units a second from y 100 and gets to 460 after 0.3 seconds, which
        // is where it is lifted. The release is sent while a touch is still down, so it is not
        // repeated afterwards.
        if (time is > 0.1f and < 0.4f)
            Input.Inject(1, time < 0.13f ? TouchPhase.Began : TouchPhase.Moved, new(180, 100 + (time - 0.1f) * 1200));
        else if (Input.AnyTouchDown) Input.Inject(1, TouchPhase.Ended, new(180, 460));
        // Waiting until 2 seconds leaves the fling about 1.6 seconds to run before the list
        // scrolls by itself.
        if (time < 2 || isGliding) return;
        isGliding = true;
        list.ScrollToListItem(5000, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: 800);
    }

    sealed class Row : BaseListItem<string>
    {
        [Authored] public TextLabel? Label;

        public override void Refresh()
        {
            // A row without a text shows an empty label, and a row without a label is left alone.
            if (Label) Label.Text = Config ?? "";
        }
    }

    sealed class Filler : BaseListFiller<Row>
    {
        /// <summary>
        /// Passes the row on to the base class's prefab field, which cannot be set from outside.
        /// </summary>
        public Row Template { set => prefab = value; }
        protected override int GetItemCount() => 10_000;

        /// <summary>
        /// Rows 0, 5, 10 and so on are 180 high, the others 110. The height is set in both cases,
        /// so an item that is filled again for another index does not keep its old height.
        /// </summary>
        protected override void FillItem(int index, Row item)
        {
            item.Config = $"Row {index}";
            item.Rect.Height = index % 5 == 0 ? 180 : 110;
        }
    }
}
