using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>Finds the objects that a camera sees, and sorts them for drawing.</summary>
sealed class CameraView
{
    /// <summary>An item to draw, with its position in the drawing order.</summary>
    struct Entry
    {
        public int Queue, Order, Material, Id, First, Count;
        public float Depth;
    }

    static readonly Comparison<Entry> ByPlace = static (a, b) =>
        a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue)
        : a.Order != b.Order ? a.Order.CompareTo(b.Order)
        : a.Material != b.Material ? a.Material.CompareTo(b.Material)
        : a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Id.CompareTo(b.Id);

    readonly List<Entry> entries = new(1024);
    readonly List<DrawItem> items = new(1024);

    public void Collect(Camera camera, List<Renderer> renderers, List<IDrawSource> sources)
    {
        Clear();
        var frustum = new Frustum(camera.ViewProjection);
        var eye = camera.Object.Position;
        var forward = camera.Object.Forward;

        foreach (var renderer in renderers)
        {
            if ((camera.LayerMask & 1 << renderer.Object.Layer) == 0) continue;
            var bounds = renderer.WorldBounds;
            if (!frustum.Touches(bounds)) continue;
            var first = items.Count;
            renderer.Draw(camera, items);
            if (items.Count == first) continue;
            var material = renderer.DrawnMaterial;
            var depth = Vector3.Dot(bounds.Center - eye, forward);
            var isSolid = material.Queue < RenderQueue.Transparent;
            entries.Add(new()
            {
                Queue = material.Queue, Order = renderer.SortingOrder, Id = renderer.InstanceId, First = first,
                Count = items.Count - first,
                // Solid objects can be drawn in any order, so those with the same material are drawn together. Transparent objects are
                // drawn from far to near.
                Material = isSolid ? material.InstanceId : 0, Depth = isSolid ? depth : -depth,
            });
        }
        foreach (var source in sources)
        {
            if (source.Camera != camera || (camera.LayerMask & 1 << source.Layer) == 0) continue;
            var first = items.Count;
            source.Draw(items);
            entries.Add(
                new()
                {
                    Queue = RenderQueue.Transparent, Order = source.Order, Depth = float.MaxValue, First = first,
                    Count = items.Count - first,
                });
        }
        CollectionsMarshal.AsSpan(entries).Sort(ByPlace);
    }

    public void Queue(Camera camera, RenderTexture target, DrawQueue queue)
    {
        queue.Begin(new()
        {
            Target = target, Viewport = camera.Viewport, Clears = true, ClearColor = camera.ClearColor,
            ViewProjection = camera.ViewProjection, CameraPosition = camera.Object.Position,
            ClipScale = camera.Target ? 1 : Drawing.RenderScale,
        });

        foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
        {
            foreach (ref var item in CollectionsMarshal.AsSpan(items).Slice(entry.First, entry.Count))
            {
                if (camera.ReplacementMaterial) Replace(ref item, camera.ReplacementMaterial);
                queue.Add(item);
            }
        }

        // The lists are cleared now, not by the next camera: menus have no camera, and the lists would keep a song's whole stage in memory.
        Clear();
    }

    void Clear()
    {
        entries.Clear();
        items.Clear();
    }

    static void Replace(ref DrawItem item, Material by)
    {
        if (!item.Texture && item.Material) item.Texture = item.Material.MainTexture;
        item.Material = by;
    }
}
