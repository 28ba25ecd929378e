using System.Reflection;
using Bench;

// Looking up a benchmark's class by its name takes 10 ms. That would be added to the measured start, although the game doesn't do it.
if (args is ["start"]) StartBench.Run([]);
else RunByName(args);

// Every class called NameBench with a static Run(options) is a benchmark: "dotnet run -c Release --project bench -- name [options]".
static void RunByName(string[] args)
{
    const string Ending = "Bench";
    var all = Assembly.GetExecutingAssembly();
    Type? Find(string name) =>
        all.GetType($"Bench.{name}{Ending}", false, true) ?? all.GetType($"Bench.Records.{name}{Ending}", false, true);
    if (args is [var name, .. var options] && Find(name)?.GetMethod("Run", [typeof(string[])]) is { } run)
    {
        run.Invoke(null, [options]);
        return;
    }
    var names = all.GetTypes()
        .Where(t => t.Name.EndsWith(Ending, StringComparison.Ordinal) && t.GetMethod("Run", [typeof(string[])]) is not null)
        .Select(t => t.Name[..^Ending.Length].ToLowerInvariant());
    Console.WriteLine("Name a benchmark: " + string.Join(", ", names.Order()));
}
