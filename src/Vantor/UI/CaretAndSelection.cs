namespace Vantor.UI;

/// <summary>Draws the caret or the selection over an input field's label.</summary>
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
        var startCaret = Label.CaretAt(start);
        if (start == end)
        {
            Add(startCaret.X - CaretWidth / 2, startCaret.Y, startCaret.X + CaretWidth / 2, startCaret.Max.Y, 1);
            return;
        }
        var endCaret = Label.CaretAt(end);
        var area = Rect.Area;
        if (endCaret.Y == startCaret.Y)
        {
            Add(startCaret.X, startCaret.Y, endCaret.X, startCaret.Max.Y, SelectionAlpha);
            return;
        }
        // The selection consists of the first line from the caret to its end, whole lines, and the beginning of the last one.
        Add(startCaret.X, startCaret.Y, area.Max.X, startCaret.Max.Y, SelectionAlpha);
        if (startCaret.Y - endCaret.Max.Y > 1) Add(area.X, endCaret.Max.Y, area.Max.X, startCaret.Y, SelectionAlpha);
        Add(area.X, endCaret.Y, endCaret.X, endCaret.Max.Y, SelectionAlpha);

        void Add(float left, float bottom, float right, float top, float alpha) =>
            mesh.AddQuad(new(left, bottom), new(right, top), Label.Color.WithAlpha(Label.Color.A * alpha), new(0, 0, 1, 1));
    }
}
