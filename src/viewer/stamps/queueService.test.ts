/*
 * Checks the queue's order, its removal by tag and its pausing. The handlers only record their
 * start and keep their `done` callback, so a test decides with `end` when a task finishes.
 */
import { QueueService, type QueueTask, QueueTaskTag } from './queueService';

/**
 * The queue starts tasks from a timer, so a test must let timers run before it looks at `started`.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve, 1));

function createQueue() {
  const queue = new QueueService();
  const started: string[] = [];
  const finish = new Map<string, () => void>();
  const add = (name: string, priority?: number, tag: QueueTask['tag'] = QueueTaskTag.VIEWER) =>
    queue.addTask(
      {
        tag,
        handler(done) {
          started.push(name);
          finish.set(name, done);
        },
      },
      priority,
    );
  const end = async (name: string) => {
    finish.get(name)?.();
    await turn();
  };
  return { queue, started, add, end };
}

it('runs one task at a time, by priority and then by age', async () => {
  const { started, add, end } = createQueue();
  add('first');
  expect(started).toEqual([]);
  await turn();
  add('a', 500);
  add('urgent', 1000);
  add('b', 500);
  // The second 'first' calls `done` again while 'urgent' is running, which the queue ignores. 'a'
  // and 'b' have the same priority, so the older one goes first.
  for (const name of ['first', 'first', 'urgent', 'a']) await end(name);
  expect(started).toEqual(['first', 'urgent', 'a', 'b']);
});

it('removes waiting tasks by their tag, but not the running one', async () => {
  const { queue, started, add, end } = createQueue();
  add('running');
  await turn();
  add('dropped');
  add('own', 500, QueueTaskTag.OWN_IMAGE);
  queue.removeTasksWithTag(QueueTaskTag.VIEWER);
  await end('running');
  expect(started).toEqual(['running', 'own']);
});

it('starts nothing while paused', async () => {
  const { queue, started, add } = createQueue();
  queue.pause();
  add('waiting');
  await turn();
  expect(started).toEqual([]);
  queue.resume();
  await turn();
  expect(started).toEqual(['waiting']);
});
