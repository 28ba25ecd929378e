using System.Reflection;

// Every class called NameBench with a static Run(options) is a benchmark: "dotnet run -c Release --project bench -- name [options]".
const string Ending = "Bench";
var all = Assembly.GetExecutingAssembly();

// By its name, since a look at all classes takes a while, which would count for those that measure the start.
if (args is [var name, .. var options] && (all.GetType($"Bench.{name}{Ending}", false, true) ?? all.GetType($"Bench.Records.{name}{Ending}", false, true))
    ?.GetMethod("Run", [typeof(string[])]) is { } run)
    run.Invoke(null, [options]);
else
{
    var names = all.GetTypes().Where(t => t.Name.EndsWith(Ending, StringComparison.Ordinal) && t.GetMethod("Run", [typeof(string[])]) is not null)
        .Select(t => t.Name[..^Ending.Length].ToLowerInvariant());
    Console.WriteLine("Name a benchmark: " + string.Join(", ", names.Order()));
}
