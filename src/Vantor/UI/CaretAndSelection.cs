namespace Vantor.UI;

/// <summary>The caret or the selection over an input field's label.</summary>
sealed class CaretAndSelection : Graphic
{
    const float CaretWidth = 3, SelectionAlpha = 0.35f;
    const double BlinkTime = 0.53;

    int start, end;
    double blinkFrom;

    public TextLabel Label = null!;

    public void Set(int start, int end)
    {
        this.start = start;
        this.end = end;
        blinkFrom = Time.Unscaled;
        Touchable = false;
        MarkMesh();
    }

    public void Blink() => Tint = start == end && (int)((Time.Unscaled - blinkFrom) / BlinkTime) % 2 == 1 ? Color.Clear : Color.White;

    protected override void Populate(MeshBuilder mesh)
    {
        var start = Label.CaretAt(this.start);
        if (this.start == this.end)
        {
            Add(start.X - CaretWidth / 2, start.Y, start.X + CaretWidth / 2, start.Max.Y, 1);
            return;
        }
        var (end, area) = (Label.CaretAt(this.end), Rect.Area);
        if (end.Y == start.Y)
        {
            Add(start.X, start.Y, end.X, start.Max.Y, SelectionAlpha);
            return;
        }
        // The first line to its end, whole lines, and the last one from its beginning.
        Add(start.X, start.Y, area.Max.X, start.Max.Y, SelectionAlpha);
        if (start.Y - end.Max.Y > 1) Add(area.X, end.Max.Y, area.Max.X, start.Y, SelectionAlpha);
        Add(area.X, end.Y, end.X, end.Max.Y, SelectionAlpha);

        void Add(float left, float bottom, float right, float top, float alpha) =>
            mesh.AddQuad(new(left, bottom), new(right, top), Label.Color.WithAlpha(Label.Color.A * alpha), new(0, 0, 1, 1));
    }
}
