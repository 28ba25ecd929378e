using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Kestrine.Baker;

/// <summary>Everything that was authored, as records, with the place that each came from.</summary>
public sealed class ContentSet(string folder)
{
    readonly Dictionary<object, XObject> places = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<object, string> labels = new(ReferenceEqualityComparer.Instance);
    readonly List<(XObject Place, string[] Meant)> unread = [];
    readonly List<Finding> findings = [];

    public string Folder { get; } = folder;

    /// <summary>Holds every database of the game, so that references between records resolve.</summary>
    public TesselRoot Root { get; } = new();

    public GameConfig Game => Get<GameConfig>();
    public SongConfig Songs => Get<SongConfig>();
    public LangConfig Texts => Get<LangConfig>();

    /// <summary>The sound project's files: banks of events, and songs.</summary>
    public List<XElement> Banks { get; } = [];

    public IReadOnlyList<Finding> Findings => findings;

    /// <summary>Whether whole files couldn't be read. Then other content may seem to refer to nothing.</summary>
    public bool LacksFiles { get; set; }

    /// <summary>Information for authors that isn't a mistake.</summary>
    public List<string> Notes { get; } = [];

    /// <summary>
    /// Actions that record what is shipped. Such records stay for ever, so these actions run only after everything was checked and baked.
    /// </summary>
    public List<Action> Shipping { get; } = [];

    /// <summary>Every record that is written in a file, nested ones included.</summary>
    public IEnumerable<ProtoItem> Records => places.Keys.OfType<ProtoItem>();

    public T Get<T>() where T : TesselDatabase => Root.GetDb<T>()!;

    public void Locate(object record, XObject place) => places[record] = place;

    /// <summary>Returns the name by which authors refer to a row.</summary>
    public string LabelOf(object row) => labels.GetValueOrDefault(row, "");

    /// <summary>A record's name in messages: its label, or else its type.</summary>
    public string NameOf(object record) => LabelOf(record) is { Length: > 0 } label ? label : "This " + record.GetType().Name;

    public void SetLabel(object row, string label) => labels[row] = label;

    /// <summary>Reports a mistake where the record was written, or at the content folder if no file contains the record.</summary>
    public void Error(object? record, string text) => Report(record, text, true);

    public void Warn(object? record, string text) => Report(record, text, false);

    public void Add(Finding finding) => findings.Add(finding);

    /// <summary>
    /// Reports an element or attribute that couldn't be read. Fields that seem to be missing as a result aren't reported again.
    /// </summary>
    /// <param name="meant">If the record has no field with the written name: the fields that the author may have meant.</param>
    public void AddUnread(XObject place, string text, string[] meant)
    {
        Add(Finding.At(place, text));
        unread.Add((place, meant));
    }

    /// <summary>Whether something in a record couldn't be read, so that its author still has to correct it.</summary>
    public bool HasUnread(object record) => places.TryGetValue(record, out var row) && FindUnread(row).Count > 0;

    /// <summary>
    /// Whether a field of a record only seems to be missing, since it couldn't be read. Needed for errors that don't name the field. If an
    /// error names it, <see cref="Error"/> drops the error by itself.
    /// </summary>
    public bool IsUnread(object record, string field) => places.TryGetValue(record, out var row) && IsUnread(row, field);

    /// <summary>Whether an attribute or element only seems to be missing at a place, since it couldn't be read.</summary>
    public bool IsUnread(XObject place, string name) => FindUnread(place).Contains(name);

    /// <summary>Returns the fields of a record that couldn't be read, and the fields that contain them.</summary>
    List<string> FindUnread(XObject row)
    {
        List<string> found = [];
        foreach (var (place, meant) in unread)
        {
            // If the author can only have meant one field, such as one with a similar name, that field counts as unread. Otherwise, all
            // fields that may have been meant do, unless the mistake is in a record within this one.
            List<string> names = meant.Length == 1 || place.Parent == row ? [.. meant] : [];
            var around = place;
            for (; around is not null && around != row; around = around.Parent)
                names.Add(around is XAttribute attribute ? attribute.Name.LocalName : ((XElement)around).Name.LocalName);
            if (around is not null) found.AddRange(names);
        }
        return found;
    }

    void Report(object? record, string text, bool isError)
    {
        if (record is null || !places.TryGetValue(record, out var place))
            findings.Add(new(Folder, 1, 1, text, isError));
        else if (!FindUnread(place).Exists(field => Regex.IsMatch(text, $@"(?<![\w-]){field}(?![\w-])")))
            findings.Add(Finding.At(place, text, isError));
    }
}
