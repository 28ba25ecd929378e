/*
 * Resolves a dotted path through the game's configuration by reflection and stores the result
 * under a script variable. RunAction picks the database named by the first part, then follows the
 * remaining parts one by one, each from the object that the part before it gave. A part with "#"
 * goes through Pick, which selects one element. A part without it that turns out to be a list ends
 * the walk, and DefineList stores element paths instead of a value. A part that leads to null
 * throws.
 */
using System.Collections;
using System.Globalization;

namespace Kestrine.Automation.GameSteps;

/// <summary>
/// Stores a value from the configuration in a variable. The script gives the value's path, such as "gameconfig.Currencies#2.idLabel", with
/// a row's id, idLabel or index after the "#". For a list, the paths of its elements are stored.
/// </summary>
public sealed class DefineValueFromCmsStep : GameTrialwickStep<Define_value_from_cmsContext>
{
    TrialwickReferenceValue? defineTokenValue;
    ITrialwickValue cmsValue = null!;

    protected override void Setup(Define_value_from_cmsContext context)
    {
        defineTokenValue = ReadReferenceValue(context.value(0));
        cmsValue = ReadValue(context.value(1));
    }

    protected override void RunAction()
    {
        var path = cmsValue.GetStringValue();
        var parts = path.Split('.');
        if (parts.Length < 2)
        {
            LogError("Invalid CMS String");
            return;
        }

        var databases = resolver.Need<GameConfig>().Root.GetDbs();
        // The first part is compared with the type name in lower case, so it must be written in
        // lower case itself: "gameconfig" matches GameConfig, "GameConfig" matches nothing and
        // throws.
        object? current = databases.FirstOrDefault(each => each.GetType().Name.ToLowerInvariant() == parts[0])
            ?? throw new ArgumentException("Unknown config for CMS define - " + parts[0]);

        // For "gameconfig.Currencies#2.idLabel", i = 1 picks an element of Currencies and i = 2
        // reads its idLabel. Only lists directly on the database (i == 1) are searched by id and
        // idLabel; deeper ones go by index alone.
        for (var i = 1; i < parts.Length; i++)
        {
            // Tokens are replaced after the split, so a dot that comes in with a token's value
            // doesn't divide the part.
            var part = scenarioDefines.ApplyReplacer(parts[i]);
            if (part.Contains('#')) current = Pick(current, part, isRow: i == 1);
            else
            {
                current = ReflectionHelper.GetFieldOrProperty(current, part);
                // A string is enumerable too, but has to count as a plain value here.
                if (current is IEnumerable list and not string)
                {
                    if (i < parts.Length - 1) LogError("Found array without an index - " + part);
                    else DefineList(path, [.. list.Cast<object>()], areRows: i == 1);
                    return;
                }
            }
            if (current == null) throw new ArgumentException($"Unable to parse CMS part - {parts[i]}");
        }

        // Strings and whole numbers are passed on as culture-independent text, so the machine's
        // regional settings don't change what the script sees.
        var value = current switch
        {
            float number => new TrialwickDecimalValue(number),
            string or short or int or long or uint =>
                valueFactory.CreateFromString(Convert.ToString(current, CultureInfo.InvariantCulture)!),
            _ => (ITrialwickValue)TrialwickValueFactory.CreateFromObject(current!),
        };
        Log($"{path} value is {value}");
        scenarioDefines.SetTokenValue(defineTokenValue, value);
    }

    /// <summary>
    /// Stores paths that this step accepts again. Rows with ids 5 and 9 under
    /// "gameconfig.Currencies" give "gameconfig.Currencies#5" and "gameconfig.Currencies#9";
    /// elements without an id, or in deeper lists, get their index.
    /// </summary>
    void DefineList(string path, object[] elements, bool areRows)
    {
        Log($"{path} is an array of size {elements.Length}");
        scenarioDefines.SetTokenValue(defineTokenValue, elements.Select((element, place) =>
            $"{path}#{(areRows ? Read(element, "id") : null) ?? place.ToString(CultureInfo.InvariantCulture)}"));
    }

    static object? Pick(object owner, string part, bool isRow)
    {
        var name = part.Split('#')[0];
        var key = part.Split('#')[1];
        var list = ReflectionHelper.GetFieldOrProperty(owner, name);
        if (list is string or not IEnumerable) throw new ArgumentException("Unknown array type for CMS: " + part);
        object[] elements = [.. ((IEnumerable)list).Cast<object>()];
        if (elements.Length == 0) throw new ArgumentException("Cms list is empty - " + name);
        // An id match anywhere in the list wins over an idLabel match, and both win over the
        // index. With the ids 5 and 7, "#7" finds the second row by id, and "#1" finds the same
        // row by index.
        var row = !isRow ? null
            : Array.Find(elements, each => Read(each, "id") == key) ?? Array.Find(elements, each => Read(each, "idLabel") == key);
        if (row != null) return row;
        // Accepts digits only, without sign or spaces. An index past the end gives null, which
        // makes RunAction throw.
        return int.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out var place)
            ? elements.ElementAtOrDefault(place) : null;
    }

    static string? Read(object element, string member) =>
        ReflectionHelper.GetFieldOrProperty(element, member) is { } value ? Convert.ToString(value, CultureInfo.InvariantCulture) : null;
}
