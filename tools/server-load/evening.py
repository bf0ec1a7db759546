#!/usr/bin/env python3
"""Phones do what players do in an evening, so many at once of so many that are stored, and each line tells how the
server of this checkout bears it (`tools/build play tundrel_server` builds it).

    taskset -c 0-2 tools/server-load/evening.py --stored 3000,100000     on three cores, phones included
    ... --turn            a new period of the league begins in the middle: matches won for the old one are turned away
    ... --places --delay 0.06
                          how long it takes until all phones have a place in the league, with 60 ms to the server
    ... --kinds           tells of each kind of question

A million stored players take 23 GB below /tmp, or below TMPDIR."""
import argparse, asyncio, collections, json, random, secrets, time
from far_side import FarSide

SAVE = json.dumps({'StringData': [{'Key': f'room{i}', 'Value': json.dumps(
    {'Type': i % 37, 'Ticks': 638_000_000_000_000_000 + i * 7_919, 'Owner': 'Paprika'})} for i in range(750)]})
LOOK = secrets.token_hex(1500)  # a farm as others see it
TIME = '2027-01-02 05:00:00'
PAUSE = 1  # seconds between two questions of a phone, on average; real ones take ten
WARMING = 15

# A stored player has a farm, a home, and a place in each group of the league.
FILL = """SET synchronous_commit = off;
CREATE TEMP TABLE new AS SELECT i, substr(md5(i::text) || md5('x' || i), 1, 28) AS id FROM generate_series({have} + 1, {want}) i;
INSERT INTO accounts (id, made) SELECT id, now() - random() * interval '400 days' FROM new;
INSERT INTO logins (secret, account) SELECT encode(sha256(convert_to('the secret of the stored phone ' || i, 'UTF8')), 'hex'), id FROM new;
CREATE TEMP TABLE farm AS SELECT '{save}'::text AS save;
INSERT INTO tree (path, value, owner) SELECT convert_to('PlayerSaves/' || id || '/savefile/', 'UTF8'), save, id FROM new, farm;
INSERT INTO tree (path, value, owner) SELECT convert_to('PlayerSaves/' || id || '/' || name || '/', 'UTF8'), '"Barn"', id FROM new, unnest(ARRAY['datumtime', 'farmname', 'uid']) name;
INSERT INTO tree (path, value, owner) SELECT convert_to('PlayerRating/' || id || '/' || name || '/', 'UTF8'), '"100"', id FROM new, unnest(ARRAY['PlayedTime', 'PlayerXP']) name;
INSERT INTO tree (path, value, owner) SELECT convert_to('OnlineState/' || id || '/Data/', 'UTF8'), '"{look}"', id FROM new;
INSERT INTO homes (street, number, account, level, shown, used)
  SELECT last + (i - {have} - 1) / 1000 + 1, (i - {have} - 1) % 1000 + 1, id, i % 60 + 1, '{time}', current_date - (random() * 80)::integer
  FROM new, (SELECT coalesce(max(street), 0) AS last FROM homes) built;
INSERT INTO tree (path, value) VALUES ('FarmersLeague/Info/ActivGroup/', '"A"'), ('FarmersLeague/Info/TimeStamp/', '"' || to_char(now() at time zone 'UTC' + interval '1 day', 'YYYY-MM-DD HH24:MI:SS') || '"')
  ON CONFLICT (path) DO UPDATE SET value = excluded.value;
INSERT INTO league_periods (league) SELECT name FROM unnest(ARRAY['B', 'C', 'A']) name WHERE {have} = 0;
INSERT INTO league (account, period, bracket, name, score) SELECT id, period, (i - 1) / 50 + 1, 'Barn', 7 FROM new, league_periods;
"""
END_PERIOD = """UPDATE tree SET value = '"2020-01-01 18:00:00"' WHERE path = 'FarmersLeague/Info/TimeStamp/';"""


class Phone:
    def __init__(self, port, notes, delay, stored=0):
        self.port, self.notes, self.delay, self.number = port, notes, delay, stored
        self.secret = f'the secret of the stored phone {stored}' if stored else secrets.token_hex(32)
        self.run, self.count, self.line, self.group, self.ranks = secrets.token_hex(8), 0, None, None, None
        self.address = f'10.{random.randrange(256)}.{random.randrange(256)}.{random.randrange(256)}'

    async def ask(self, question, record, what=None):
        """Again and again, as the game does, until there is an answer; the time counts from the first try."""
        self.count += 1
        body = json.dumps(record).encode()
        head = (f'POST /{question} HTTP/1.1\r\nHost: farm\r\nX-Forwarded-For: {self.address}\r\n'
                f'Authorization: Bearer {self.secret}\r\nIdempotency-Key: {self.run}/{self.count}\r\n'
                f'Content-Length: {len(body)}\r\n\r\n').encode()
        await asyncio.sleep(self.delay)
        start = time.time()
        while True:
            try:
                if not self.line: self.line = await asyncio.open_connection('127.0.0.1', self.port, limit=1 << 24)
                self.line[1].write(head + body)
                reply = await self.line[0].readuntil(b'\r\n\r\n')
                status = int(reply[9:12])
                length = int(reply.lower().split(b'content-length:')[1].split(b'\r\n')[0])
                data = await self.line[0].readexactly(length)
            except (OSError, asyncio.IncompleteReadError):
                status, self.line = 0, None
            if status not in (0, 503): break
            self.notes[f'{what or question} {status}'] += 1
            await asyncio.sleep(1)
        if status != 200: self.notes[f'{what or question} {status}'] += 1
        self.notes['times'].append((start, time.time() - start, what or question))
        return json.loads(data) if status == 200 else None

    async def rest(self): await asyncio.sleep(random.random() * 2 * PAUSE)

    async def read(self, path, what): return ((await self.ask('read', {'path': path}, what)) or {}).get('value')

    async def write(self, values, what, known=None):
        record = {'values': [{'path': path, 'value': value} for path, value in values.items()]}
        if known: record['known'] = {'path': known[0], 'value': known[1]}
        return await self.ask('write', record, what)

    async def count_in(self, path, most, what, field=None):
        """A game counts on from what it knows, which is nothing at first, until it is let in or there is no room."""
        there = None
        while True:
            number = (there.get(field, 0) if field and there else there) or 0
            if number >= most: return False
            answer = await self.write({path: {field: number + 1} if field else number + 1}, 'join ' + what, (path, there))
            if not answer or 'isWrong' not in answer: return answer is not None
            there = answer.get('value')

    async def take_place(self):
        """In the league's new period, if there is one."""
        group = (await self.read('FarmersLeague/Info', 'league'))['ActivGroup']
        if group == self.group: return
        if self.ranks: await self.read(self.ranks, 'last ranks')
        self.group, self.ranks, self.score = group, None, 0
        first = await self.read(f'FarmersLeague/{group}/LastJoined', 'league') or 1
        for bracket in range(first, first + 100):
            if await self.count_in(f'FarmersLeague/{group}/{bracket}/PlayerCount', 50, 'league'):
                self.ranks = f'FarmersLeague/{group}/{bracket}/Player'
                return

    async def enter(self):
        self.id = (await self.ask('enter', {}))['id']

    async def play(self):
        await asyncio.sleep(random.random() * WARMING / 2)
        await self.enter()
        me = self.id
        for question in 'time', 'settings': await self.ask(question, {}); await self.rest()
        await self.read(f'RedeemCode/New/{me}', 'gift')
        progress = await self.read(f'PlayerRating/{me}', 'rating')
        if self.number: self.group, self.ranks, self.score = 'A', f'FarmersLeague/A/{(self.number - 1) // 50 + 1}/Player', 7
        else: await self.count_in('PlayerBrackets/1/BrackedInfo', 1000, 'neighbours', 'PlayersCount')
        while True:
            now = {'PlayedTime': str(self.count * 60), 'PlayerXP': str(self.count)}
            await self.write({f'PlayerSaves/{me}': {'uid': me, 'farmname': 'Barn', 'datumtime': '', 'savefile': SAVE},
                              f'PlayerRating/{me}': now}, 'save', (f'PlayerRating/{me}', progress))
            progress = now
            await self.rest()
            await self.write({f'OnlineState/{me}': {'Data': LOOK}}, 'show'); await self.rest()
            await self.write({f'PlayerBrackets/1/Levels/12/{me}': {'DatumTime': TIME}}, 'home'); await self.rest()
            around = []
            for level in 12, 13: around += await self.read(f'PlayerBrackets/1/Levels/{level}', 'neighbours') or {}; await self.rest()
            for other in around[:2]: await self.read(f'OnlineState/{other}', 'visit'); await self.rest()
            await self.take_place(); await self.rest()
            for _ in range(3 if self.ranks else 0):
                self.score += 1
                await self.write({f'{self.ranks}/{me}': {'FarmName': 'Barn', 'Score': self.score}}, 'score'); await self.rest()
                await self.read(self.ranks, 'ranks'); await self.rest()
            await self.ask('events', {'events': [{'number': self.count * 10 + i, 'name': 'room', 'parameters': {'a': 1}}
                                                 for i in range(10)]}); await self.rest()


async def evening(far, options, stored):
    """The notes of all phones, without those of the first seconds."""
    notes = collections.Counter(); notes['times'] = []
    of = lambda: 0 if random.random() < options.new else random.randint(1, stored)
    tasks = [asyncio.create_task(Phone(far.ports[i % len(far.ports)], notes, options.delay, of()).play())
             for i in range(options.players)]
    await asyncio.sleep(WARMING)
    notes['times'].clear()
    await asyncio.sleep(options.seconds / 4)
    if options.turn: await asyncio.to_thread(far.ask, END_PERIOD)
    await asyncio.sleep(options.seconds * 3 / 4)
    for task in tasks: task.cancel()
    for end in await asyncio.gather(*tasks, return_exceptions=True):
        if not isinstance(end, asyncio.CancelledError): notes[repr(end)] += 1
    return notes


async def places(far, options):
    """All want a place in the league at the same moment."""
    notes = collections.Counter(); notes['times'] = []
    phones = [Phone(far.ports[i % len(far.ports)], notes, options.delay) for i in range(options.players)]
    for some in range(0, len(phones), 50): await asyncio.gather(*[phone.enter() for phone in phones[some:some + 50]])
    start, before = time.time(), len(notes['times'])
    await asyncio.gather(*[phone.take_place() for phone in phones])
    asked = collections.Counter(what for _, _, what in notes.pop('times')[before:])
    print(f'{sum(bool(phone.ranks) for phone in phones)} places after {time.time() - start:.1f} s, {dict(asked)}; turned away {dict(notes)}')


def share(times, part): return sorted(times)[int(part * (len(times) - 1))] if times else 0


def tell(stored, options, notes, worked):
    kinds = collections.defaultdict(list)
    for _, took, what in notes.pop('times'):
        for kind in '', what: kinds[kind].append(took * 1000)
    all = kinds['']
    print(f'{stored:>8} stored {options.players:>6} play: {len(all) / options.seconds:6.0f} questions/s, '
          f'median {share(all, .5):6.1f} ms, 99% {share(all, .99):7.1f} ms, longest {max(all):7.1f} ms, '
          f'{worked / (WARMING + options.seconds):.1f} cores; turned away {dict(notes)}', flush=True)
    for what, times in sorted(kinds.items()) if options.kinds else []:
        print(f'      {what or "all":18} {len(times):7} median {share(times, .5):7.1f} 99% {share(times, .99):8.1f} longest {max(times):8.1f}')


if __name__ == '__main__':
    numbers = lambda text: [int(number) for number in text.split(',')]
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument('--stored', type=numbers, default=[3000, 10_000])
    parser.add_argument('--players', type=int, default=1000, help='phones at once')
    parser.add_argument('--seconds', type=int, default=20)
    parser.add_argument('--servers', type=int, default=1)
    parser.add_argument('--new', type=float, default=0.02, help='how many of them have just come; 1: all')
    parser.add_argument('--delay', type=float, default=0, help='seconds from a phone to the server')
    for name in 'turn', 'places', 'kinds': parser.add_argument('--' + name, action='store_true')
    options = parser.parse_args()
    with FarSide(options.servers) as far:
        have = 0
        for want in [] if options.places else options.stored:
            far.ask(FILL.format(have=have, want=want, save=json.dumps(SAVE).replace("'", "''"), look=LOOK, time=TIME) + 'VACUUM ANALYZE; CHECKPOINT;')
            have, before = want, far.work()
            notes = asyncio.run(evening(far, options, want))
            tell(want, options, notes, far.work() - before)
        if options.places: asyncio.run(places(far, options))
