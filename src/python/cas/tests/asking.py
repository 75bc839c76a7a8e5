"""Requests to the package as the worker sends them: JSON in, JSON out."""

import json

import tavelo_cas


def ask(op, expr=None, **fields):
    answer = json.loads(tavelo_cas.run(json.dumps({'op': op, 'expr': expr, **fields})))
    # What a request defines and its angle unit hold until the next one: not in the tests that come after it.
    return ask('evaluate', '1') and answer if fields.keys() & {'defs', 'angle'} else answer


def titles(answer):
    return [step['title'] for step in answer['steps']]
