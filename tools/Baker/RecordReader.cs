using System.Xml.Linq;

namespace Kestrine.Baker;

/// <summary>
/// Turns XML into records. An element is a record, its attributes are fields; nested records and lists are child elements named
/// after the field, or after the record's type where only one field can hold it. "@name" refers to a row, an asset or a text.
/// </summary>
public sealed class RecordReader(ContentSet content)
{
    /// <summary>The attribute that holds a row's name for authors. Some record types have a field for it.</summary>
    const string Label = "label";

    readonly Dictionary<(Type Row, string Label), object> ids = [];
    readonly HashSet<string> expected = [];
    readonly List<(XAttribute Place, RecordField Field, ProtoItem Record)> references = [];

    public void ReadDatabase(TesselDatabase database, RecordField field, XElement root)
    {
        if (!field.IsRecord)
            Fail(root, $"{field.Name} is neither a table nor a record: write it as an attribute of {database.GetType().Name}.xml");
        else if (field.IsList)
            field.Set(database, ReadItems(field, root, row => AddRow(field.Element, row)));
        else
            field.Set(database, Read(root, field.Element));
    }

    /// <summary>Reads the settings that a database has beside its tables.</summary>
    public void ReadSettings(TesselDatabase database, XElement root)
    {
        foreach (var attribute in root.Attributes()) ReadAttribute(database, RecordSchema.Of(database.GetType()), attribute);
    }

    /// <summary>
    /// Registers something that isn't a row of the configuration, such as an asset or a text, so that records can refer to it.
    /// </summary>
    public void AddRow(Type table, string label, object id) => ids[(table, label)] = id;

    /// <summary>Registers a row under its label, so that records can refer to it.</summary>
    public void AddRow(Type table, ProtoItem row)
    {
        if (RecordSchema.Of(row.GetType())["id"].Get(row) is not { } id) return;
        var label = id as string ?? content.LabelOf(row);
        if (id is "" or 0u)
            content.Error(row, $"This {row.GetType().Name} needs an id");
        else if (id is uint && label == "")
            content.Error(row, $"This {row.GetType().Name} needs a label, by which others refer to it");
        else if (!ids.TryAdd((table, label), id))
            content.Error(row, $"There are two {table.Name} rows called {label}");
        else if (!ids.TryAdd((table, "#" + id), id))
            content.Error(row, $"There are two {table.Name} rows with the id {id}");
    }

    /// <summary>Registers the label of a row that couldn't be read, so that references to the row aren't reported, too.</summary>
    public void Expect(string label) => expected.Add(label);

    /// <summary>Lets a record refer to the row that an attribute names, without the @.</summary>
    public void Refer(XAttribute name, ProtoItem record, string field) =>
        references.Add((name, RecordSchema.Of(record.GetType())[field], record));

    public ProtoItem? Read(XElement element, Type type)
    {
        if (type.IsAbstract) return null;
        var record = TypeConstructors.Get(type).Create(content.Root);
        content.Locate(record, element);
        var fields = RecordSchema.Of(type);
        foreach (var attribute in element.Attributes())
            ReadAttribute(record, fields, attribute);
        foreach (var child in element.Elements())
            ReadChild(record, fields, child);
        return record;
    }

    /// <summary>Fills in the references. Called after every row was added.</summary>
    public void Resolve()
    {
        foreach (var (place, field, record) in references)
        {
            var found = new List<object>();
            foreach (var name in field.IsList ? place.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries) : [place.Value])
            {
                if (ids.TryGetValue((field.Element, name.TrimStart('@')), out var id))
                    found.Add(id);
                // Not reported if the row may be one that couldn't be read.
                else if ((!content.LacksFiles || field.Element == typeof(VantorAsset)) && !expected.Contains(name.TrimStart('@')))
                    Fail(place, $"No {KindOf(field.Element)} is called \"{name.TrimStart('@')}\""
                        + Typos.Suggest(name.TrimStart('@'), NamesOf(field.Element)));
            }

            var type = field.Ids!.FieldType;
            if (field.IsList)
                field.Ids.SetValue(
                    record, RecordField.Collect(type, type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0], found));
            else if (found.Count == 1)
                field.Ids.SetValue(record, found[0]);
        }
    }

    void ReadAttribute(ProtoItem record, IReadOnlyDictionary<string, RecordField> fields, XAttribute attribute)
    {
        if (attribute.Name.LocalName == Label && !fields.ContainsKey(Label))
        {
            content.SetLabel(record, attribute.Value);
            fields.GetValueOrDefault("idLabel")?.Set(record, attribute.Value);
            return;
        }

        if (!fields.TryGetValue(attribute.Name.LocalName, out var field))
        {
            FailUnknown(
                attribute, attribute.Name.LocalName, $"{record.GetType().Name} has no field {attribute.Name.LocalName}",
                fields.Keys, Label);
            return;
        }

        if (field.IsReference)
        {
            if (attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries).All(name => name.StartsWith('@')))
                references.Add((attribute, field, record));
            else
                Fail(attribute, $"{field.Name} takes the name of a {KindOf(field.Element)}: write @ before it");
            return;
        }
        if (field.IsRecord)
        {
            Fail(attribute, $"{field.Name} is a record: write it as a child element");
            return;
        }

        try
        {
            field.Set(record, field.IsList
                ? RecordField.Collect(field.Type, field.Element, [.. attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                    .Select(item => Values.Parse(item, field.Element))])
                : Values.Parse(attribute.Value, field.Type));
        }
        catch (FormatException e)
        {
            Fail(attribute, $"{field.Name}: {e.Message}");
        }
    }

    void ReadChild(ProtoItem record, IReadOnlyDictionary<string, RecordField> fields, XElement child)
    {
        var name = child.Name.LocalName;
        if (fields.TryGetValue(name, out var field))
        {
            if (!field.IsRecord)
                Fail(child, $"{name} is a single value: write it as an attribute");
            else if (field.IsList)
                field.Set(record, ReadItems(field, child));
            else if (typeof(DerivedTesselItem).IsAssignableFrom(field.Element) && child.Elements().Count() == 1 && !child.HasAttributes)
                field.Set(record, ReadItem(field, child.Elements().Single()));
            else
                field.Set(record, Read(child, field.Element));
            return;
        }

        var holders = fields.Values.Where(
            candidate => candidate.IsRecord && RecordSchema.Find(name, candidate.Element) is not null).ToList();
        if (holders.Count == 0)
        {
            FailUnknown(child, name, $"{record.GetType().Name} has no field {name}, nor one that holds such a record", fields.Keys, Label);
            return;
        }
        if (holders.Count > 1)
        {
            string[] places = [.. holders.Select(static holder => holder.Name)];
            Fail(child, $"{name} fits {string.Join(" and ", places)}: put it into one of them", places);
            return;
        }

        if (ReadItem(holders[0], child) is not { } item) return;
        var held = holders[0].IsList ? ((System.Collections.IEnumerable)holders[0].Get(record)!).Cast<object>() : [];
        holders[0].Set(record, holders[0].IsList ? RecordField.Collect(holders[0].Type, holders[0].Element, [.. held, item]) : item);
    }

    object ReadItems(RecordField field, XElement list, Action<ProtoItem>? each = null)
    {
        foreach (var attribute in list.Attributes())
            Fail(attribute, $"{field.Name} is a list: it has items, and no fields of its own");
        var items = new List<object>();
        foreach (var element in list.Elements())
        {
            if (ReadItem(field, element) is not { } item) continue;
            items.Add(item);
            each?.Invoke(item);
        }
        return RecordField.Collect(field.Type, field.Element, items);
    }

    ProtoItem? ReadItem(RecordField field, XElement element)
    {
        if (RecordSchema.Find(element.Name.LocalName, field.Element) is { } type) return Read(element, type);
        Fail(element, $"{field.Name} holds {field.Element.Name} records, and {element.Name.LocalName} is none");
        return null;
    }

    void Fail(XObject place, string text, params string[] meant) => content.AddUnread(place, text, meant);

    /// <summary>Returns what authors call a row of this type, since they never see its class.</summary>
    string KindOf(Type row) => row.Name switch
    {
        nameof(VantorAsset) => "picture, template or other asset",
        nameof(Translation) => "text",
        nameof(AudioEvent) or nameof(AudioTrigger) => "sound event",
        nameof(BeatmapTemplate) => "chart",
        _ => content.Root.GetDbs().SelectMany(static database => RecordSchema.Of(database.GetType()).Values)
            .FirstOrDefault(field => field.IsTable && field.Element == row) is { } table ? $"row of {table.Name}.xml" : row.Name,
    };

    IEnumerable<string> NamesOf(Type table) =>
        ids.Keys.Where(key => key.Item1 == table && !key.Item2.StartsWith('#')).Select(key => key.Item2);

    /// <summary>
    /// Reports an unknown name, and suggests the field that was probably meant. If there is none, lists the fields with the same ending,
    /// such as nameLoc and titleLoc, or else all fields.
    /// </summary>
    /// <param name="unlisted">Further fields, which are named only if one was probably meant.</param>
    public void FailUnknown(XObject place, string name, string text, IEnumerable<string> fields, params string[] unlisted)
    {
        string[] known = [.. fields, .. unlisted];
        if (Typos.FindNearest(name, known) is { } near)
        {
            Fail(place, text + Typos.Suggest(name, known), near);
            return;
        }
        var lastWord = name[Math.Max(0, name.AsSpan().LastIndexOfAnyInRange('A', 'Z'))..];
        var alike = fields.Where(field => field.EndsWith(lastWord, StringComparison.OrdinalIgnoreCase)).ToList();
        Fail(place, $"{text}; there are {string.Join(", ", (alike.Count > 0 ? alike : fields).Order(StringComparer.OrdinalIgnoreCase))}",
            [.. known.Where(field => place.Parent!.Attribute(field) is null && place.Parent.Element(field) is null)]);
    }
}
