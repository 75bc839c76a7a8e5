"""Packs the standard library (/stdlib.zip) and the packages (/site) as compiled archives into /made.

Compiled files start Python three times as fast. Docstrings are emptied: nobody reads them here, and they are a fifth
of the size. So are the packages' tables of line numbers, which a traceback through them then lacks."""

import ast
import importlib.util
import marshal
import os
import re
import warnings
import zipfile
from types import CodeType

SKIP = re.compile(r'(^|/)(tests?|benchmarks|__pycache__)/|\.(egg|dist)-info/')
DOCUMENTED = (ast.Module, ast.ClassDef, ast.FunctionDef, ast.AsyncFunctionDef)


def compiled(source, name):
    tree = ast.parse(source)
    for node in statements(tree):
        if isinstance(node, DOCUMENTED) and ast.get_docstring(node, clean=False) is not None:
            node.body[0].value.value = ''  # not None: some modules add to their docstrings
    code = compile(tree, name, 'exec', dont_inherit=True)
    if not name.startswith('/lib/stdlib.zip'):
        code = without_lines(code)
    unchecked = (1).to_bytes(4, 'little') + bytes(8)
    return importlib.util.MAGIC_NUMBER + unchecked + marshal.dumps(code)


def without_lines(code):
    constants = tuple(without_lines(part) if isinstance(part, CodeType) else part for part in code.co_consts)
    # Each byte says of eight instructions that they stand on no line; where they say nothing, no traceback can be written.
    nowhere = b'\xff' * (len(code.co_code) // 16 + 1)
    return code.replace(co_linetable=nowhere, co_consts=constants)


def statements(node):
    """The node and the statements inside it; looking at every expression would take as long as compiling."""
    yield node
    for block in ('body', 'orelse', 'handlers', 'finalbody'):
        for child in getattr(node, block, ()):
            yield from statements(child)


def pack(archive, files):
    with zipfile.ZipFile(f'/made/{archive}', 'w', zipfile.ZIP_DEFLATED) as packed:
        for name, content in files:
            if name.endswith('.py'):
                content = compiled(content, f'/lib/{archive}/{name}')
                name += 'c'
            packed.writestr(zipfile.ZipInfo(name, (1980, 1, 1, 0, 0, 0)), content, zipfile.ZIP_DEFLATED)


def standard_library():
    with zipfile.ZipFile('/stdlib.zip') as library:
        for name in library.namelist():
            if not name.endswith('/'):
                yield name, library.read(name)


def packages():
    for folder, folders, files in os.walk('/site'):
        folders.sort()
        for file in sorted(files):
            name = os.path.relpath(f'{folder}/{file}', '/site')
            if not SKIP.search(name):
                with open(f'/site/{name}', 'rb') as content:
                    yield name, content.read()


warnings.simplefilter('ignore')
pack('stdlib.zip', standard_library())
pack('site.zip', packages())
