"""What the editor asks about a program. Every answer is JSON text; lines count from 1 and asked columns from 0."""

import ast
import json
import os
import re
import sys
import warnings
import zipfile

import flow
from es_errors import traducir_mensaje

PROGRAM = os.path.expanduser('~/programa.py')
PACKAGES = '/tavelo_intel/packages'
MAX_ITEMS, MAX_DOC, MAX_SIGNATURES, MAX_FINDINGS = 150, 2500, 4, 200
SURE_FAULTS = {
    *('UndefinedName', 'UndefinedLocal', 'UndefinedExport', 'DuplicateArgument'),
    *('ReturnOutsideFunction', 'YieldOutsideFunction', 'ContinueOutsideLoop', 'BreakOutsideLoop'),
}

jedi = _checker = _project = _environment = None
_last = []


def install(archive):
    """Unpacks the editor's packages: Jedi reads its descriptions of the standard library from real folders."""
    global jedi, _project, _environment
    with zipfile.ZipFile(archive) as packed:
        packed.extractall(PACKAGES)
    os.makedirs(f'{PACKAGES}/jedi/third_party/typeshed/third_party', exist_ok=True)
    sys.path.append(PACKAGES)
    warnings.simplefilter('ignore')
    import jedi
    import parso.cache

    jedi.settings.case_insensitive_completion = True
    jedi.settings.add_bracket_after_function = False
    parso.cache._save_to_file_system = lambda *_, **__: None  # the files would go with the worker
    _project = jedi.Project(os.path.dirname(PROGRAM), smart_sys_path=False)
    _environment = jedi.InterpreterEnvironment()
    enable_pyflakes()


def warm_up():
    """Reads the description of Python's own names, which the first question would have to wait for."""
    complete('pri', 1, 3)


def enable_pyflakes():
    global _checker
    try:
        from pyflakes.checker import Checker as _checker
    except ImportError:
        pass
    return has_pyflakes()


def has_pyflakes():
    return _checker is not None


def version():
    return json.dumps({'jedi': jedi and jedi.__version__, 'pyflakes': has_pyflakes()})


def complete(code, line, col):
    _last[:] = _ask('complete', code, line, col)[:MAX_ITEMS]
    return json.dumps([
        {'i': i, 'name': name.name, 'type': _or(lambda: name.type, 'statement'), 'module': _module(name)}
        for i, name in enumerate(_last)
    ])


def resolve(i):
    return json.dumps({'detail': _signature(_last[i]), 'doc': _doc(_last[i])} if 0 <= i < len(_last) else None)


def signatures(code, line, col):
    return json.dumps([_with_ranges(found) for found in _ask('get_signatures', code, line, col)[:MAX_SIGNATURES]])


def hover(code, line, col):
    name = next(iter(_ask('help', code, line, col) or _ask('infer', code, line, col)), None)
    if name is None:
        return 'null'
    if name.type == 'keyword':
        return json.dumps({'header': name.name, 'type': 'palabra clave', 'doc': _doc(name), 'module': ''})
    return json.dumps({'header': _signature(name), 'type': name.type, 'doc': _doc(name), 'module': _module(name)})


def diagnose(code):
    try:
        compile(code, '<programa>', 'exec', dont_inherit=True)
    except SyntaxError as fault:
        return json.dumps([_finding(fault.msg, 'error', fault.lineno or 1, fault.offset or 1, fault.end_lineno, fault.end_offset)])
    except Exception as fault:
        return json.dumps([_finding(str(fault), 'error', 1, 1)])
    messages = _or(lambda: _checker(ast.parse(code), filename='programa.py').messages, [])
    found = [
        (each.message % each.message_args, 'error' if type(each).__name__ in SURE_FAULTS else 'warning', each.lineno, each.col)
        for each in messages
    ]
    found += [('decimal comma', 'warning', pair.lineno, pair.col_offset) for pair in _or(lambda: _decimal_commas(code), [])]
    lines = code.split('\n')
    return json.dumps([
        _finding(message, severity, line, len(lines[line - 1].encode()[:col].decode(errors='ignore')) + 1)  # col counts bytes
        for message, severity, line, col in sorted(found, key=lambda each: each[2])[:MAX_FINDINGS]
    ])


def _decimal_commas(code):
    """The values of `x = 2,5` and `x = 2,5 + y`. Whoever means a pair leaves a blank, or writes brackets."""
    assigned = [node for node in ast.walk(ast.parse(code)) if isinstance(node, ast.Assign) and isinstance(node.targets[0], ast.Name)]
    pairs = [node.value for node in assigned if isinstance(node.value, ast.Tuple) and len(node.value.elts) == 2]
    return [pair for pair in pairs if re.match(r'[^(]*\d,\d', ast.get_source_segment(code, pair))]


def flowchart(code, scope):
    return json.dumps(flow.build(code, scope or None))


def _or(attempt, otherwise):
    try:
        return attempt()
    except Exception:
        return otherwise


def _ask(question, code, line, col):
    def ask():
        script = jedi.Script(code, path=PROGRAM, project=_project, environment=_environment)
        return getattr(script, question)(line, col)

    return _or(ask, [])


def _module(name):
    module = _or(lambda: name.module_name, '') or ''
    return '' if module.split('.')[-1] in ('programa', '__main__') else module


def _signature(name):
    return _or(lambda: name.get_signatures()[0].to_string(), '') or _or(lambda: name.description, '') or name.name


def _doc(name):
    text = _or(lambda: name.docstring(raw=True), '')
    return f'{text[:MAX_DOC]}…' if len(text) > MAX_DOC else text


def _with_ranges(signature):
    label, ranges = signature.to_string(), []
    after = label.find('(') + 1
    for parameter in signature.params:
        text = parameter.to_string()
        start = label.find(text, after)
        if start >= 0:
            after = start + len(text)
        ranges.append([start, after] if start >= 0 else [0, 0])
    return {'label': label, 'params': ranges, 'index': signature.index, 'doc': _doc(signature)}


def _finding(message, severity, line, col, end_line=None, end_col=None):
    return {
        'line': line,
        'col': col,
        'endLine': end_line or line,
        'endCol': end_col,
        'message': traducir_mensaje(message),
        'severity': severity,
    }
