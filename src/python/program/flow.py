"""The flow graph of a Python program, or of one of its functions."""

import ast
import builtins
from dataclasses import dataclass, field

from es_errors import traducir_mensaje

MAX_NODES = 300
LABEL_WIDTH = 44
FUNCTIONS = (ast.FunctionDef, ast.AsyncFunctionDef)


def build(code, scope=None):
    """The graph of the function named `scope`; of the main program when there is no such function."""
    try:
        tree = ast.parse(code)
        compile(tree, '<programa>', 'exec', dont_inherit=True)  # a `break` outside a loop still parses
    except (SyntaxError, ValueError) as problem:
        return {'error': traducir_mensaje(getattr(problem, 'msg', str(problem))), 'line': getattr(problem, 'lineno', 1) or 1}
    functions = {}
    for name, function in _functions(tree):
        functions[f'{name} (línea {function.lineno})' if name in functions else name] = function
    chart = _Chart(tree)
    chart.draw(functions.get(scope))
    return {
        'nodes': chart.nodes,
        'edges': chart.edges,
        'functions': [
            {'name': name, 'line': function.lineno, 'endLine': function.end_lineno, 'id': f'f{i}'}
            for i, (name, function) in enumerate(functions.items())
        ],
        'scope': scope if scope in functions else None,
        'truncated': chart.truncated,
    }


def _functions(node, prefix=''):
    for child in ast.iter_child_nodes(node):
        if isinstance(child, FUNCTIONS):
            yield prefix + child.name, child
        if not isinstance(child, ast.expr):
            yield from _functions(child, f'{prefix}{child.name}.' if isinstance(child, (*FUNCTIONS, ast.ClassDef)) else prefix)


@dataclass
class _Block:
    """Something that a jump can end at or must pass through. `jumps` gathers the loose ends that reach it, by kind."""

    takes: object
    jumps: dict = field(default_factory=dict)


class _Chart:
    """Each way of drawing a statement takes the loose ends (node, edge label) that lead to it and gives those after it."""

    def __init__(self, tree):
        self.tree = tree
        self.nodes, self.edges, self.blocks = [], [], []
        self.truncated = False

    def draw(self, function):
        if function:
            start = self.add([], 'start', f'{function.name}({ast.unparse(function.args)})', function, head=True)
        else:
            start = self.add([], 'start', 'Inicio')
        ends, jumps = self.inside(lambda _: True, (function or self.tree).body, [(start, None)])
        ends += [end for loose in jumps.values() for end in loose]
        if ends:
            self.add(ends, 'end', 'Fin')

    def add(self, ends, type, label, source=None, head=False):
        lines = [line if len(line) <= LABEL_WIDTH else f'{line[: LABEL_WIDTH - 1]}…' for line in label.split('\n')[:6]]
        line = getattr(source, 'lineno', None)
        id = f'n{len(self.nodes)}'
        last = line if head else getattr(source, 'end_lineno', None)
        self.nodes.append({'id': id, 'type': type, 'label': '\n'.join(lines), 'line': line, 'endLine': last})
        self.join(ends, id)
        return id

    def join(self, ends, to, back=False):
        self.edges += [{'from': id, 'to': to, 'label': label, 'back': back} for id, label in ends]

    def body(self, statements, ends):
        for statement in statements:
            if not ends:
                break
            if len(self.nodes) >= MAX_NODES:
                if not self.truncated:
                    self.add(ends, 'note', '…')
                self.truncated = True
                return []
            ends = getattr(self, type(statement).__name__.removeprefix('Async').removesuffix('Star'), self.simple)(statement, ends)
        return ends

    def inside(self, takes, statements, ends):
        self.blocks.append(_Block(takes))
        return self.body(statements, ends), self.blocks.pop().jumps

    def jump(self, kind, ends):
        """`kind` is 'break', 'continue', 'return', or 'raise' and the name of an exception."""
        if ends:
            next(block for block in reversed(self.blocks) if block.takes(kind)).jumps.setdefault(kind, []).extend(ends)
        return []

    def simple(self, statement, ends):
        called = {ast.unparse(node.func) for node in ast.walk(statement) if isinstance(node, ast.Call)}
        is_call = isinstance(statement, ast.Expr) and isinstance(statement.value, ast.Call)
        if isinstance(statement, ast.Expr) and isinstance(statement.value, ast.Constant):
            return ends
        type = 'note' if isinstance(statement, (ast.Import, ast.ImportFrom, ast.Global, ast.Nonlocal)) else 'process'
        type = 'io' if called & {'print', 'input'} else 'call' if is_call else type
        ends = [(self.add(ends, type, ast.unparse(statement), statement), None)]
        if is_call and ast.unparse(statement.value.func) in ('sys.exit', 'exit', 'quit'):
            return self.jump('raise SystemExit', ends)
        return ends

    def FunctionDef(self, function, ends):
        return [(self.add(ends, 'def', f'def {function.name}({ast.unparse(function.args)})', function), None)]

    def ClassDef(self, statement, ends):
        return [(self.add(ends, 'def', f'class {statement.name}', statement), None)]

    def Return(self, statement, ends):
        return self.jump('return', [(self.add(ends, 'return', ast.unparse(statement), statement), None)])

    def Raise(self, statement, ends):
        name = ast.unparse(getattr(statement.exc, 'func', statement.exc)) if statement.exc else ''
        return self.jump(f'raise {name}', [(self.add(ends, 'jump', ast.unparse(statement), statement), None)])

    def Break(self, statement, ends):
        word = ast.unparse(statement)
        return self.jump(word, [(self.add(ends, 'jump', word, statement), None)])

    Continue = Break

    def If(self, statement, ends):
        test = self.add(ends, 'decision', ast.unparse(statement.test), statement.test)
        return self.body(statement.body, [(test, 'Sí')]) + self.body(statement.orelse, [(test, 'No')])

    def While(self, statement, ends):
        head = self.add(ends, 'decision', ast.unparse(statement.test), statement.test)
        is_endless = isinstance(statement.test, ast.Constant) and statement.test.value
        return self.loop(statement, head, 'Sí', [] if is_endless else [(head, 'No')])

    def For(self, statement, ends):
        label = f'for {ast.unparse(statement.target)} in {ast.unparse(statement.iter)}'
        head = self.add(ends, 'loop', label, statement, head=True)
        return self.loop(statement, head, 'repetir', [(head, 'fin')])

    def loop(self, statement, head, again, exhausted):
        ends, jumps = self.inside(lambda kind: kind in ('break', 'continue'), statement.body, [(head, again)])
        self.join(ends + jumps.get('continue', []), head, back=True)
        return self.body(statement.orelse, exhausted) + jumps.get('break', [])

    def With(self, statement, ends):
        label = f'with {", ".join(map(ast.unparse, statement.items))}'
        return self.body(statement.body, [(self.add(ends, 'process', label, statement, head=True), None)])

    def Match(self, statement, ends):
        ends, done = [(self.add(ends, 'process', f'match {ast.unparse(statement.subject)}', statement.subject), None)], []
        for case in statement.cases:
            label = f'case {ast.unparse(case.pattern)}' + (f' if {ast.unparse(case.guard)}' if case.guard else '')
            takes_all = isinstance(case.pattern, ast.MatchAs) and not case.pattern.pattern and not case.guard
            test = self.add(ends, 'note' if takes_all else 'decision', label, case.pattern)
            done += self.body(case.body, [(test, None if takes_all else 'Sí')])
            ends = [] if takes_all else [(test, 'No')]
        return done + ends

    def Try(self, statement, ends):
        if not statement.finalbody:
            return self.guarded(statement, ends)
        self.blocks.append(_Block(lambda _: True))
        ends, jumps = self.guarded(statement, ends), self.blocks.pop().jumps

        def finish(ends):
            return self.body(statement.finalbody, [(self.add(ends, 'note', 'finally'), None)]) if ends else []

        # Drawn once for each way out: a single drawing would show a `return` going on with the next statement.
        ends = finish(ends)
        for kind, loose in jumps.items():
            self.jump(kind, finish(loose))
        return ends

    def guarded(self, statement, ends):
        def handler_of(kind):
            return next((handler for handler in statement.handlers if self.catches(handler, kind)), None)

        head = self.add(ends, 'note', 'try', statement, head=True)
        ends, raised = self.inside(handler_of, statement.body, [(head, None)])
        ends = self.body(statement.orelse, ends)
        for handler in statement.handlers:
            thrown = [end for kind, loose in raised.items() if handler_of(kind) is handler for end in loose]
            label = f'except {ast.unparse(handler.type)}' if handler.type else 'except'
            caught = self.add([(head, 'error'), *thrown], 'note', label, handler, head=True)
            ends = ends + self.body(handler.body, [(caught, None)])
        return ends

    def catches(self, handler, kind):
        if not kind.startswith('raise'):
            return False
        if handler.type is None:
            return True
        names = {ast.unparse(name) for name in getattr(handler.type, 'elts', [handler.type])}
        return bool(names & self.ancestors(kind.removeprefix('raise '), set()))

    def ancestors(self, name, seen):
        """The names of an exception's classes, as far as the program and Python's own tell them."""
        if isinstance(known := getattr(builtins, name, None), type):
            return {kind.__name__ for kind in known.__mro__}
        own = (node for node in ast.walk(self.tree) if isinstance(node, ast.ClassDef) and node.name == name)
        bases = {ast.unparse(base) for node in own for base in node.bases} - seen or {'Exception'}
        return {name}.union(*(self.ancestors(base, seen | bases) for base in bases))
