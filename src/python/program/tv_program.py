"""Runs a student's program as the main one, and tells how it ended."""

import builtins
import decimal
import importlib.util
import io
import json
import linecache
import os
import random
import re
import sys
import time
import traceback
import types
import warnings
from contextlib import contextmanager

import tv_host
from es_errors import title_of, traducir_mensaje

FILE = '<programa>'

os.environ['MPLBACKEND'] = 'agg'  # its usual one draws on a page, which a worker lacks

_presets = []


def set_inputs(texts):
    """The answers to `input` of the next run, as JSON text, for where it cannot wait for the user."""
    _presets[:] = json.loads(texts)


def refuse_algebra():
    """Where Python was started without SymPy, says why."""

    class Refusal:
        @staticmethod
        def find_spec(name, path=None, target=None):
            if name.partition('.')[0] == 'sympy':
                raise ImportError('El CAS está bloqueado en modo examen, y SymPy con él.')

    sys.meta_path.append(Refusal)


def run(code):
    """The result as JSON text."""
    began = time.perf_counter()
    try:
        with _fresh_world(code) as names:
            exec(compile(code, FILE, 'exec', dont_inherit=True), names)
        error = None
    except SystemExit as leaving:
        error = _describe(leaving, f'El programa salió con: {leaving.code}') if leaving.code else None
    except BaseException as problem:
        error = _describe(problem, _message(problem))
    tv_host.flush()
    result = {'ok': not error, 'ms': round((time.perf_counter() - began) * 1000)}
    return json.dumps(result | ({'error': error} if error else {}))


@contextmanager
def _fresh_world(code):
    """The names of a new main module. What programs commonly set for the whole of Python does not reach the next."""
    main = types.ModuleType('__main__')
    importer = _Importer()
    main.__builtins__ = vars(builtins) | {'input': _input, '__import__': importer, 'exit': sys.exit, 'quit': sys.exit}
    linecache.cache[FILE] = (len(code), None, [f'{line}\n' for line in code.split('\n')], FILE)
    before = sys.modules['__main__'], sys.stdin, sys.stdout, sys.stderr
    depth, precision = sys.getrecursionlimit(), sys.modules['mpmath'].mp.prec if 'mpmath' in sys.modules else 53
    sys.modules['__main__'], sys.stdin = main, _Keyboard()
    sys.set_int_max_str_digits(0)
    random.seed()
    try:
        with warnings.catch_warnings(action='default'), decimal.localcontext():
            warnings.simplefilter('ignore', ResourceWarning)  # as Python does: `open(name).read()` is no fault
            yield vars(main)
    finally:
        importer.restore()
        sys.modules['__main__'], sys.stdin, sys.stdout, sys.stderr = before
        sys.setrecursionlimit(depth)
        if 'mpmath' in sys.modules:
            sys.modules['mpmath'].mp.prec = precision


def _input(prompt=''):
    print(prompt, end='')
    if tv_host.can_wait():
        answer = tv_host.ask('input', prompt=str(prompt))
        if answer is None:
            raise EOFError('Se canceló la entrada del dato.')
        return answer
    if not _presets:
        raise EOFError('No quedan entradas precargadas: escríbelas con el botón de la consola.')
    print(_presets[0])
    return _presets.pop(0)


class _Keyboard(io.TextIOBase):
    def readline(self, size=-1):
        try:
            return _input() + '\n'
        except EOFError:
            return ''


class _Importer:
    """The program's own `import`. Only the program gets the stand-in for NumPy: SymPy would take it for the real one."""

    def __init__(self):
        self.has_told = False
        self.as_found = {}

    def __call__(self, name, globals=None, locals=None, fromlist=(), level=0):
        module = self.load(name, globals, locals, fromlist, level)
        if isinstance(module, types.ModuleType) and module not in self.as_found:
            self.as_found[module] = {key: value for key, value in vars(module).items() if not key.startswith('_')}
        return module

    def restore(self):
        """Modules outlive the run: after one program's `math.pi = 3.14`, all later ones would compute with that."""
        for module, names in self.as_found.items():
            vars(module).update(names)

    def load(self, name, globals, locals, fromlist, level):
        top, _, part = name.partition('.')
        if top not in ('numpy', 'matplotlib', 'pylab') or importlib.util.find_spec(top):
            return builtins.__import__(name, globals, locals, fromlist, level)
        if top != 'numpy':
            raise ModuleNotFoundError('Esta instalación no incluye matplotlib. Dibuja con tavelo.plot(…).')
        import tv_numpy

        if not self.has_told:
            self.has_told = True
            tv_host.tell('Aviso: esta instalación no incluye NumPy; se usa un sustituto reducido.')
        module = getattr(tv_numpy, part) if part else tv_numpy
        return module if fromlist else tv_numpy


def _message(problem):
    if isinstance(problem, SyntaxError):
        return traducir_mensaje(str(problem.msg))
    if isinstance(problem, KeyError) and problem.args:
        return f'No existe la clave {problem}.'
    last = ''.join(traceback.TracebackException.from_exception(problem).format_exception_only())
    message = traducir_mensaje(_text(problem), '{}')
    if forgotten := re.search(r"forget to import '(\w+)'", last):
        return f'{message} ¿Falta «import {forgotten[1]}»?'
    if similar := re.search(r"Did you mean:? '([\w.]+)'", last):
        return f'{message} ¿Querías escribir «{similar[1]}»?'
    return message


def _text(problem):
    try:
        return str(problem)
    except Exception:  # a class of the program's own can fail even at that
        return ''


def _describe(problem, message):
    report = traceback.TracebackException.from_exception(problem)
    report.stack[:] = [frame for frame in report.stack if frame.filename != __file__]
    return {
        'type': type(problem).__name__,
        'title': title_of(problem),
        'message': message[:2000],
        'traceback': ''.join(report.format())[-8000:],
        **_position(problem, report.stack),
    }


def _position(problem, stack):
    """Where the program itself last was, counted from 1 in characters."""
    if isinstance(problem, SyntaxError) and problem.filename == FILE:
        return {'line': problem.lineno, 'col': problem.offset, 'endLine': problem.end_lineno, 'endCol': problem.end_offset}
    frame = next((frame for frame in reversed(stack) if frame.filename == FILE), None)
    if frame is None:
        return {}

    def column(line, offset):
        return None if offset is None else len(linecache.getline(FILE, line).encode()[:offset].decode(errors='ignore')) + 1

    return {
        'line': frame.lineno,
        'col': column(frame.lineno, frame.colno),
        'endLine': frame.end_lineno,
        'endCol': column(frame.end_lineno, frame.end_colno),
    }
