"""The worker's side of the algebra package: makes it importable and asks it."""

import importlib
import os
import sys
import traceback
import warnings
from json import dumps, loads
from zlib import crc32

FOLDER = '/tavelo'


def install(texts):
    """Imports the package from its sources, a JSON record of file names and texts.

    The picture of the memory that a worker starts from already holds it. While the sources are the same there is nothing
    to do; after a change they are read again."""
    sources = loads(texts)
    digests = {name: crc32(text.encode()) for name, text in sources.items()}
    held = sys.modules.get('tavelo_cas')
    if held is not None and held.sources == digests:
        return
    for name in getattr(held, 'sources', ()):
        sys.modules.pop(name.removesuffix('.py'), None)
    os.makedirs(FOLDER, exist_ok=True)
    for name, text in sources.items():
        with open(f'{FOLDER}/{name}', 'w') as file:
            file.write(text)
    if FOLDER not in sys.path:
        sys.path.insert(0, FOLDER)
    importlib.invalidate_caches()
    importlib.import_module('tavelo_cas').sources = digests
    warnings.simplefilter('ignore')  # nobody reads them, and to show one its source is looked up


def limit_depth():
    """Lets Python refuse endless calls with a RecursionError: an overflow of the browser's stack would end the runtime.

    Python measures a stack of its own. When calls by way of C overflow the browser's, that one holds 175 kB or more, and 100
    in Node. Programs have no such limit: they may use what there is."""
    from pyodide_js import _module as runtime

    top = runtime._emscripten_stack_get_base()
    runtime._PyUnstable_ThreadState_SetStackProtection(runtime._PyThreadState_Get(), top - STACK_BYTES, STACK_BYTES)


STACK_BYTES = 96 * 1024


def answer(request):
    """The package's answer as JSON text, or None when the request was interrupted."""
    try:
        return sys.modules['tavelo_cas'].run(request)
    except KeyboardInterrupt:
        return None
    except Exception as problem:
        message = ''.join(traceback.format_exception_only(problem)).strip()
        return dumps({'ok': False, 'error': f'Fallo de Python: {message[-300:]}'})


def recover():
    """Puts right what an interrupted request may have left half done."""
    import mpmath
    from sympy.core.cache import clear_cache
    from sympy.core.parameters import global_parameters

    global_parameters.evaluate = global_parameters.distribute = True
    global_parameters.exp_is_pow = False
    mpmath.mp.prec = 53
    clear_cache()
