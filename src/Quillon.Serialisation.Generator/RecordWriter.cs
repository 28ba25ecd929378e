/*
 * Builds the source text of one record class: constructors, property bodies, reading, writing and,
 * for a database, table lookups. Write is the only entry point and runs the steps in order, each
 * adding lines to the shared text buffer through Line, Open and Close. The mark of the class and
 * the family's nesting decide which reading and writing methods are generated. On the way, facts
 * about subtypes, families and tables are collected for the step that joins all classes. An
 * instance serves for one call of Write, as the buffers are never cleared.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Quillon.Serialisation.Generator;

/// <summary>Writes the generated part of one record class.</summary>
sealed class RecordWriter
{
    const string Runtime = "global::Quillon.Serialisation.";
    const string Root = Runtime + "TesselRoot? root";

    readonly StringBuilder text = new();
    /// <summary>
    /// Filled while Write runs, so Facts has to be read after it, as RecordGenerator does.
    /// </summary>
    readonly StringBuilder facts = new();
    readonly INamedTypeSymbol type;
    /// <summary>
    /// The attribute that led here: Record, Family, Kind or Database.
    /// </summary>
    readonly string mark;
    readonly string name;
    readonly List<FieldInfo> fields;
    /// <summary>
    /// Whether the class derives from TesselItem, so that its constructor can pass the root to its
    /// base and it can override _SetRoot.
    /// </summary>
    readonly bool rooted;
    /// <summary>The family's <c>Nests</c>: whether a subtype's encoded content also contains the fields of the base class.</summary>
    readonly bool nests;
    int indent;

    public RecordWriter(INamedTypeSymbol type, string mark, Compilation compilation)
    {
        this.type = type;
        this.mark = mark;
        name = type.Name;
        rooted = FieldInfo.DerivesFrom(type, "TesselItem");
        // A subtype has the setting on its direct base class, any other class on itself.
        nests = (mark == "Kind" ? type.BaseType! : type).GetAttributes().Any(a => a.AttributeClass?.Name == "FamilyAttribute"
            && a.NamedArguments.Any(argument => argument.Key == "Nests" && argument.Value.Value is true));
        // GetMembers gives only what this class declares, so inherited fields are left to the
        // base's own generated code. The sort makes fields come out in ascending order of number,
        // wherever they are declared.
        fields = type.GetMembers().Select(member => FieldInfo.Read(member, compilation)).OfType<FieldInfo>()
            .OrderBy(field => field.Number).ToList();
    }

    public string Facts => facts.ToString();

    public string Write()
    {
        Line("#nullable enable");
        // Problems become #error lines in the generated file, so the build stops with a readable
        // message instead of the generator failing.
        foreach (var error in fields.Select(field => field.Error).OfType<string>())
            Line($"#error {name}: {error}");
        foreach (var twice in fields.GroupBy(field => field.Number).Where(group => group.Count() > 1))
            Line($"#error {name}: field {twice.Key} is there twice");

        // Only an id field declared in this class itself counts, and its type must be exactly uint
        // or string. With "uint id" in a rooted class, the class gets IRow<uint>.
        var rowId = (type.GetMembers("id").FirstOrDefault() as IFieldSymbol)?.Type.ToDisplayString();
        var isRow = rowId is "uint" or "string" && rooted;
        Open($"namespace {type.ContainingNamespace.ToDisplayString()}");
        Open($"partial class {name}{(isRow ? $" : {Runtime}IRow<{rowId}>" : "")}");

        WriteConstructors();
        if (isRow)
            Line($"{rowId} {Runtime}IRow<{rowId}>.RowId => id;");
        foreach (var field in fields)
            WriteMembers(field);

        if (mark == "Kind")
            WriteKind();
        else if (nests)
            WriteNestingFamily();
        else
            WriteRecord();
        if (rooted)
            WriteSetRoot();
        if (mark == "Database")
            WriteDatabase();

        // Closes the class but not the namespace, because WriteUnknown adds more classes beside
        // it.
        Close();
        if (mark == "Family")
            WriteUnknown();
        Close();
        return text.ToString();
    }

    void WriteConstructors()
    {
        var isDatabase = mark == "Database";
        // A subtype hides the _Constructors of its base, which the compiler would warn about
        // without "new".
        var isNew = mark == "Kind" ? "new " : "";
        // The factory of a database passes false for register, while its public constructors pass
        // true.
        var create = isDatabase ? $"new {name}(root, false)" : $"new {name}(root)";
        var kinds = mark == "Family" ? ", _CreateKind" : "";

        Line($"public static {isNew}readonly {Runtime}TypeConstructors<{name}> _Constructors = new(static root => {create}{kinds});");
        Line($"protected override {Runtime}TypeConstructors GetConstructors() => _Constructors;");

        if (isDatabase)
        {
            Line($"public {name}() : this(new {Runtime}TesselRoot()) {{ }}");
            Line($"public {name}({Root}) : this(root, true) {{ }}");
            Open($"{name}({Root}, bool register) : base(root, register)");
        }
        else
        {
            Line($"public {name}() : this(null) {{ }}");
            Open($"public {name}({Root}){(rooted || mark == "Kind" ? " : base(root)" : "")}");
        }

        // A field with an initialiser keeps that value, and resolved properties get their stored
        // fields from WriteMembers. For the rest, lists start empty, text starts as "", and a
        // record is created only with the Created flag. A database puts null! there instead, and
        // its AddMissing creates the object later.
        foreach (var field in fields.Where(field => !field.HasInitialiser && !field.Resolved))
        {
            if (field.Shape != Shape.Single)
                Line($"{field.Name} = [];");
            else if (field.Kind == Kind.Text)
                Line($"{field.Name} = \"\";");
            else if (field.Has(Wire.Created))
                Line($"{field.Name} = {(isDatabase ? "null!" : $"new {field.Element}(root)")};");
        }
        Close();
    }

    /// <summary>Writes the body of a partial property, and the field that stores its milliseconds or ids.</summary>
    void WriteMembers(FieldInfo field)
    {
        // Other kinds are plain fields that the class declares itself, so there is nothing to add.
        if (!field.Resolved) return;

        var stored = Stored(field);
        var held = "_" + field.StoredName;
        if (field.Kind is Kind.Time or Kind.Duration)
        {
            Line($"public long {stored};");
            Open($"public partial {field.Type} {field.Name}");
            if (field.Kind == Kind.Time)
            {
                Line($"get => {Runtime}TesselConstants.ToTime({stored});");
                // The division drops fractions of a millisecond, so a value set and read again may
                // lose some ticks.
                Line($"set => {stored} = (value.Ticks - {Runtime}TesselConstants.Epoch.Ticks)"
                    + " / global::System.TimeSpan.TicksPerMillisecond;");
            }
            else
            {
                Line($"get => {Runtime}TesselConstants.ToDuration({stored});");
                // There are 10,000 ticks in a millisecond, so 1.5 seconds is 15,000,000 ticks and
                // is stored as 1500.
                Line($"set => {stored} = value.Ticks / global::System.TimeSpan.TicksPerMillisecond;");
            }
            Close();
            return;
        }

        var isText = field.Kind == Kind.TextReference;
        var id = isText ? "string" : "uint";
        if (field.Shape == Shape.Single)
        {
            // A missing text id is "", a missing number is null, but setting the property to null
            // stores 0. WriteField treats null and 0 alike.
            Line(isText ? $"public string {stored} = \"\";" : $"public uint? {stored};");
            Line($"{field.Element}? {held};");
            Open($"public partial {field.Type} {field.Name}");
            // _Resolve gets the held object by reference along with the stored id, so it can fill
            // in the object. The "!" quiets the nullable warning when the property is declared as
            // not nullable.
            Line($"get => _Resolve(ref {held}, {stored}){(field.Type.EndsWith("?") ? "" : "!")};");
            // Sets object and id together, since only the id is written to the output.
            Line($"set {{ {held} = value; {stored} = value?.id ?? {(isText ? "\"\"" : "0")}; }}");
            Close();
            return;
        }

        var isArray = field.Shape == Shape.Array;
        Line($"public {(isArray ? id + "[]" : $"global::System.Collections.Generic.List<{id}>")} {stored} = [];");
        Line($"{(isArray ? field.Element + "[]" : $"global::System.Collections.Generic.List<{field.Element}>")}? {held};");
        Open($"public partial {field.Type} {field.Name}");
        Line($"get => _Resolve(ref {held}, {stored});");
        // The ids are taken from the list at the moment of setting. Adding an object to the list
        // afterwards doesn't change the stored ids.
        Line($"set {{ {held} = value; {stored} = {(isText ? "_GetListTexts" : "_GetListIds")}(value); }}");
        Close();
    }

    void WriteRecord()
    {
        Open($"protected override void ReadKey(int field, {Runtime}ProtoInput input)");
        Open("switch (field)");
        // Field 2 of a family holds the subtype's content. The generated loop reads headers until
        // 0 and gives each field to ReadContentKey, then Leave gets back what Enter returned. A
        // family's own field can't have the number 2, as the switch would have two equal labels.
        if (mark == "Family")
        {
            Line("case 2:");
            Line("    var outer = input.Enter();");
            Line("    while (input.ReadFieldHeader() is var own and not 0)");
            Line("        ReadContentKey(own, input);");
            Line("    input.Leave(outer);");
            Line("    break;");
        }
        WriteCases();
        Close();
        Close();

        Open($"public override void Write({Runtime}ProtoOutput output)");
        if (mark == "Database")
            Line("OnBeforeWrite();");
        // The subtype's id and content go out before the fields of the base. The base version of
        // WriteKind writes nothing.
        if (mark == "Family")
            Line("WriteKind(output);");
        foreach (var field in fields)
            WriteField(field);
        Close();

        if (mark != "Family") return;
        Line("/// <summary>Reads a field of the subtype.</summary>");
        Line($"protected virtual void ReadContentKey(int field, {Runtime}ProtoInput input) => input.Skip();");
        Line("/// <summary>Writes the subtype's id and its own fields.</summary>");
        Line($"protected virtual void WriteKind({Runtime}ProtoOutput output) {{ }}");
    }

    void WriteNestingFamily()
    {
        // Here the base fields are inside the subtype's content, not beside it. A plain base
        // object reads its fields directly through ReadSharedKey. A subtype overrides ReadKey to
        // call ReadKindKey, which opens field 2 and sends its fields to ReadContentKey, and what
        // the subtype doesn't know ends in ReadSharedKey.
        Line($"protected override void ReadKey(int field, {Runtime}ProtoInput input) => ReadSharedKey(field, input);");
        Open($"void ReadSharedKey(int field, {Runtime}ProtoInput input)");
        Open("switch (field)");
        WriteCases();
        Close();
        Close();

        Line("/// <summary>Reads a field of the subtype, or of all.</summary>");
        Line($"protected virtual void ReadContentKey(int field, {Runtime}ProtoInput input) => ReadSharedKey(field, input);");

        Line("/// <summary>A subtype has nothing but its id and its content.</summary>");
        Open($"protected void ReadKindKey(int field, {Runtime}ProtoInput input, int kind)");
        Open("switch (field)");
        Line("case 1:");
        // The object has already been created as one subtype, so a different id in the data is an
        // error.
        Line("    if (input.ReadInt() is var found && found != kind)");
        Line("        throw new global::System.IO.InvalidDataException($\"The item is not the correct type. found {found}\");");
        Line("    break;");
        Line("case 2:");
        Line("    var outer = input.Enter();");
        Line("    while (input.ReadFieldHeader() is var own and not 0)");
        Line("        ReadContentKey(own, input);");
        Line("    input.Leave(outer);");
        Line("    break;");
        // Unlike other records, which skip unknown fields, a nesting subtype refuses anything
        // outside fields 1 and 2.
        Line("default: throw new global::System.IO.InvalidDataException($\"Unexpected input ${field}\");");
        Close();
        Close();

        Open($"protected void WriteShared({Runtime}ProtoOutput output)");
        foreach (var field in fields)
            WriteField(field);
        Close();

        Line($"public override void Write({Runtime}ProtoOutput output) => WriteKind(output);");
        // A subtype overrides this to put its id and content around the shared fields; the base
        // object writes the fields bare.
        Line($"protected virtual void WriteKind({Runtime}ProtoOutput output) => WriteShared(output);");
    }

    void WriteKind()
    {
        var id = (int)type.GetAttributes().First(a => a.AttributeClass?.Name == "KindAttribute").ConstructorArguments[0].Value!;
        // Tells the joining step which id of the family belongs to this class.
        facts.Append(Relations.Kind(type.BaseType!.ToDisplayString(), id, type.ToDisplayString()));

        Line($"public const int _PolymorphicId = {id};");
        if (nests)
            Line($"protected override void ReadKey(int field, {Runtime}ProtoInput input) => ReadKindKey(field, input, _PolymorphicId);");

        Open($"protected override void ReadContentKey(int field, {Runtime}ProtoInput input)");
        Open("switch (field)");
        // Fields that the subtype doesn't have go to the base, which skips them or, in a nesting
        // family, reads them as shared fields.
        WriteCases("base.ReadContentKey(field, input)");
        Close();
        Close();

        Open($"protected override void WriteKind({Runtime}ProtoOutput output)");
        Line("output.Write(1, _PolymorphicId);");
        // Begin opens field 2 and its result must go to End after the last field. For a nesting
        // subtype with id 7, the output is field 1 with 7, then field 2 with the shared fields
        // followed by its own.
        Line("var content = output.Begin(2);");
        if (nests)
            Line("WriteShared(output);");
        foreach (var field in fields)
            WriteField(field);
        Line("output.End(content);");
        Close();
    }

    void WriteCases(string otherwise = "input.Skip()")
    {
        // "this." is needed because a field may have the same name as a parameter, such as input
        // or field.
        foreach (var field in fields)
            Line($"case {field.Number}: this.{Stored(field)} = {Read(field)}; break;");
        Line($"default: {otherwise}; break;");
    }

    /// <summary>
    /// Gives the expression that reads a whole value. A List of records with the Repeated flag
    /// gives input.ReadObjectList(...), and an array of records without it gives
    /// input.ReadPackedObjects(...).
    /// </summary>
    static string Read(FieldInfo field)
    {
        if (field.Kind == Kind.Record)
        {
            var constructors = $"{field.Element}._Constructors";
            var several = field.Shape == Shape.List ? "List" : "s";
            return field.Shape == Shape.Single ? $"input.ReadObject({constructors})"
                : field.Has(Wire.Repeated) ? $"input.ReadObject{several}({constructors})"
                : $"input.ReadPackedObject{several}({constructors})";
        }
        if (field.Shape == Shape.Single) return field.Reader;
        var input = field.Has(Wire.OnlyRepeated) ? "input.RefusePacked()" : "input";
        var list = field.Shape == Shape.List ? "List" : "";
        // An int[] with Repeated and ZigZag gives
        // input.ReadRepeated<global::Quillon.Serialisation.IntZForm, int>().
        return $"{input}.Read{(field.Has(Wire.Repeated) ? "Repeated" : "Packed")}{list}<{field.ElementForm}>()";
    }

    /// <summary>
    /// Writes the statement for one field, as a rule with a condition that leaves out a value equal
    /// to its default. For an int count with number 3 and no initialiser it is: if (this.count !=
    /// 0) output.Write(3, this.count);
    /// </summary>
    void WriteField(FieldInfo field)
    {
        // With "this.", since a local variable may have the same name.
        var stored = "this." + Stored(field);
        var value = stored;
        string? differs;
        var call = "Write";
        if (field.Shape != Shape.Single)
        {
            var way = field.Has(Wire.Repeated) ? "WriteRepeated" : "WritePacked";
            var form = field.Kind == Kind.Record ? "" : $"<{field.ElementForm}>";
            // Drops null and empty texts before writing. Array.FindAll takes an array, so this
            // flag suits string arrays, not lists.
            if (field.Has(Wire.RepeatedUnlessEmpty))
                value = $"global::System.Array.FindAll({stored} ?? [], static text => !string.IsNullOrEmpty(text))";
            Emit(null, $"output.{way}{form}({field.Number}, {value});");
            return;
        }
        switch (field.Kind)
        {
            // Text with another default goes to the last case and is compared with that default,
            // so an empty text is then written and not lost.
            case Kind.Text when field.Default is null or "\"\"":
            case Kind.TextReference:
                differs = $"!string.IsNullOrEmpty({stored})";
                break;
            case Kind.Bytes:
            case Kind.Record:
                differs = $"{stored} is not null";
                break;
            case Kind.Reference:
                differs = $"{stored} is > 0";
                // The condition rules out null, but with the Always flag there is no condition, so
                // null must turn into 0 here.
                value = $"{stored} ?? 0";
                break;
            case Kind.Guid:
                differs = $"!{stored}.IsEmpty";
                break;
            case Kind.Enum:
                differs = $"{stored} != {field.Default ?? "0"}";
                value = $"(uint){stored}";
                break;
            // A bool can't be compared with 0, so the value itself is the condition, or its
            // opposite when the default is true.
            case Kind.Number when field.Element == "bool":
                differs = field.Default == "true" ? $"!{stored}" : stored;
                break;
            default:
                differs = $"{stored} != {field.Default ?? "0"}";
                break;
        }
        if (field.Has(Wire.ZigZag))
            call = "WriteZ";
        // Always drops the comparison with the default, so the value is written even when
        // unchanged.
        Emit(field.Has(Wire.Always) ? null : differs, $"output.{call}({field.Number}, {value});");

        void Emit(string? condition, string statement)
        {
            // A field with Never is written only when the output's WriteAll is set, and a
            // comparison with the default still applies on top of that.
            if (field.Has(Wire.Never))
                condition = condition is null ? "output.WriteAll" : $"output.WriteAll && {condition}";
            Line(condition is null ? statement : $"if ({condition}) {statement}");
        }
    }

    void WriteSetRoot()
    {
        var nested = fields.Where(field => field.Kind == Kind.Record && field.IsRooted).ToList();
        // Without nested rooted records the inherited _SetRoot is enough, so no override is
        // written.
        if (nested.Count == 0) return;
        Open($"protected override void _SetRoot({Runtime}TesselRoot root)");
        // A single record may be null, hence the "?." in the generated call.
        foreach (var field in nested)
            Line(field.Shape == Shape.Single ? $"{field.Name}?.SetRoot(root);" : $"_SetRootOnItems(root, {field.Name});");
        Line("base._SetRoot(root);");
        Close();
    }

    void WriteDatabase()
    {
        var hasVersion = fields.Any(field => field.StoredName == "version");
        Line($"public override string GetVersion() => {(hasVersion ? "version" : "\"\"")};");
        Line($"public override void SetVersion(string version) {(hasVersion ? "=> this.version = version;" : "{ }")}");

        Open("public override void AddMissing()");
        // Creates only objects that are still null after reading, since the constructor of a
        // database left them as null!.
        foreach (var field in fields.Where(field => field.Has(Wire.Created)))
            Line($"{field.Name} ??= new {field.Element}(Root);");
        Close();

        foreach (var table in fields.Where(field => field.IsTable))
        {
            if (table.RowId is not ("uint" or "string"))
            {
                Line($"#error {name}.{table.Name}: the rows of a table need an id");
                // The error stops the build, and the lookups are left out because they couldn't be
                // typed without an id.
                continue;
            }

            // A table called cities gives the index citiesById and the methods GetCityById,
            // GetCitiesList, GetCitiesGList and LoadCityCache.
            var plural = char.ToUpperInvariant(table.StoredName[0]) + table.StoredName.Substring(1);
            var single = GetSingular(plural);
            var index = char.ToLowerInvariant(plural[0]) + plural.Substring(1) + "ById";
            Line($"readonly {Runtime}ArrayByIdCache<{table.RowId}, {table.Element}> {index} = new();");
            var idType = table.RowId == "string" ? "string?" : table.RowId;
            Line($"public {table.Element}? Get{single}ById({idType} id) => {index}.Find({table.Name}, id);");
            Line($"public {table.Element}[] Get{plural}List({table.RowId}[] ids) => {index}.FindAll({table.Name}, ids);");
            Line($"public global::System.Collections.Generic.List<{table.Element}> Get{plural}GList("
                + $"global::System.Collections.Generic.List<{table.RowId}> ids) => {index}.FindAll({table.Name}, ids);");
            Line($"/// <summary>Builds the index again, after rows were changed inside the same array.</summary>");
            Line($"public void Load{single}Cache() => {index}.Load({table.Name});");

            // A table with Serves = false still gets its lookup methods, but isn't reported to the
            // joining step. The prefix global:: is removed so that the row's name has the same
            // form as the names in the other facts.
            if (table.Serves)
                facts.Append(
                    Relations.Table(table.Element.Replace("global::", ""), table.RowId, type.ToDisplayString(), $"Get{single}ById"));
        }
    }

    static string GetSingular(string plural)
    {
        // Tested before the plain "s", which would turn Cities into Citie. A name without a final
        // s stays as it is, so Data gives GetDataById.
        if (plural.EndsWith("ies")) return plural.Substring(0, plural.Length - 3) + "y";
        return plural.EndsWith("s") ? plural.Substring(0, plural.Length - 1) : plural;
    }

    /// <summary>Writes the class for subtypes that this build doesn't know. They keep the fields of their base.</summary>
    void WriteUnknown()
    {
        facts.Append(Relations.Family(type.ToDisplayString()));
        // A second partial declaration of the family's base class, which adds DerivedTesselItem
        // and a nested class to it.
        Open($"partial class {name} : {Runtime}DerivedTesselItem");
        Line($"public sealed class UnknownSubType({Root}) : {name}(root);");
        Close();

        Open($"public class Unknown{name}({Root}) : {name}(root)");
        Line($"public Unknown{name}() : this(null) {{ }}");
        Line($"public static new readonly {Runtime}TypeConstructors<Unknown{name}> _Constructors = "
            + $"new(static root => new Unknown{name}(root));");
        Line($"protected override {Runtime}TypeConstructors GetConstructors() => _Constructors;");
        Line("public const int _PolymorphicId = 0;");
        if (nests)
            Line($"protected override void ReadKey(int field, {Runtime}ProtoInput input) => ReadKindKey(field, input, _PolymorphicId);");

        // Written with id 0 and a content that is empty, or holds just the shared fields in a
        // nesting family. Otherwise the base's Write adds its fields after this.
        Open($"protected override void WriteKind({Runtime}ProtoOutput output)");
        Line("output.Write(1, _PolymorphicId);");
        Line("var content = output.Begin(2);");
        if (nests)
            Line("WriteShared(output);");
        Line("output.End(content);");
        Close();
        Close();
    }

    /// <summary>
    /// The name of the field that holds the encoded value, used for reading and writing alike. A
    /// reference called owner is stored in owner_id, a time called start in startMsecs.
    /// </summary>
    static string Stored(FieldInfo field) => field.Kind switch
    {
        Kind.Reference or Kind.TextReference => field.StoredName + "_id",
        Kind.Time or Kind.Duration => field.StoredName + "Msecs",
        _ => field.Name,
    };

    /// <summary>
    /// Every Open needs a Close, or the braces and the indent of all later lines go wrong.
    /// </summary>
    void Open(string line)
    {
        Line(line);
        Line("{");
        indent++;
    }

    void Close()
    {
        indent--;
        Line("}");
    }

    /// <summary>
    /// Ends with a plain \n rather than the system's line ending, so the generated text is the same
    /// on every platform.
    /// </summary>
    void Line(string line) => text.Append(' ', line.StartsWith("#") ? 0 : indent * 4).Append(line).Append('\n');
}
