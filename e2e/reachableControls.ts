import type { Page } from '@playwright/test';

/** Runs in the page. Returns the controls that a finger can't reach, even after scrolling to them. */
function findUnreachable(): string[] {
  const controls = 'a[href], button, input, textarea, [tabindex="0"], [role=button], [role=link], [role^=menuitem]';
  const menus = '[role=dialog], [role=menu], [role=group], [role=toolbar], .panel';
  const isShown = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
    !element.closest('[aria-hidden=true], [inert]');
  const fillsWindow = (element: Element) => {
    const { width, height } = element.getBoundingClientRect();
    return width >= innerWidth && height >= innerHeight;
  };

  const scrollTo = (element: Element) => {
    for (let parent = element.parentElement; parent; parent = parent.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(parent);
      const [outer, inner] = [parent.getBoundingClientRect(), element.getBoundingClientRect()];
      if (/auto|scroll/.test(overflowY))
        parent.scrollTop += inner.top + inner.height / 2 - outer.top - outer.height / 2;
      if (/auto|scroll/.test(overflowX))
        parent.scrollLeft += inner.left + inner.width / 2 - outer.left - outer.width / 2;
    }
  };
  /** True if a menu without a backdrop was opened on top of the control. */
  const isMenuAbove = (cover: Element, element: Element) => {
    const [menu, own] = [cover.closest(menus), element.closest(menus)];
    if (!menu || menu.contains(element)) return false;
    return !own || !!(own.compareDocumentPosition(menu) & Node.DOCUMENT_POSITION_FOLLOWING);
  };
  /** Returns what lies on top of the control. Dialogs don't count, because the user can close them. */
  const findCover = (element: Element, x: number, y: number) => {
    const stack = document.elementsFromPoint(x, y);
    // Disabled controls, and links within a text, let taps through to what contains them.
    const above = stack.slice(
      0,
      stack.findIndex((hit) => element.contains(hit) || hit.contains(element)),
    );
    return above.some(fillsWindow) || (above[0] && isMenuAbove(above[0], element)) ? undefined : above[0];
  };
  const findFault = (element: Element) => {
    scrollTo(element);
    const { left, top, right, bottom, width, height } = element.getBoundingClientRect();
    if (left < -1 || top < -1 || right > innerWidth + 1 || bottom > innerHeight + 1) return 'is outside';
    const points = [0.2, 0.5, 0.8].flatMap((x) => [0.2, 0.5, 0.8].map((y) => [left + x * width, top + y * height]));
    const covers = points.flatMap(([x, y]) => findCover(element, x, y) ?? []);
    return covers.length > 3 ? `is under "${covers[0].textContent}"` : undefined;
  };

  return [...document.querySelectorAll(controls)].flatMap((element) => {
    const fault = isShown(element) && !fillsWindow(element) && findFault(element);
    return fault ? [`"${element.getAttribute('aria-label') ?? element.textContent}" ${fault}`] : [];
  });
}

/** Also looks into the viewer, which is in an iframe. */
async function findFaults(page: Page) {
  const found = await Promise.all(page.frames().map((frame) => frame.evaluate(findUnreachable).catch(() => [])));
  return found.flat();
}

/** Waits until the page hasn't changed for a moment. Loading animations never end, so there is a limit. */
const waitForLayout = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const finish = () => {
          observer.disconnect();
          resolve();
        };
        let quiet = setTimeout(finish, 80);
        const observer = new MutationObserver(() => {
          clearTimeout(quiet);
          quiet = setTimeout(finish, 80);
        });
        observer.observe(document.body, { subtree: true, childList: true, attributes: true });
        setTimeout(finish, 1000);
      }),
  );

export interface WindowSize {
  width: number;
  height: number;
}

/** Resizes the window of the running app, and returns a line for each control that is then out of reach. */
export async function findUnreachableControls(page: Page, windows: WindowSize[]) {
  const earlier = page.viewportSize();
  const faults: string[] = [];
  for (const window of windows) {
    await page.setViewportSize(window);
    let found: string[] = [];
    // Sheets and the viewer follow the new size a little later.
    for (let attempt = 0; attempt < 10; attempt += 1) {
      await waitForLayout(page);
      found = await findFaults(page);
      if (found.length === 0) break;
    }
    faults.push(...found.map((fault) => `${window.width} x ${window.height}: ${fault}`));
  }
  if (earlier) await page.setViewportSize(earlier);
  await waitForLayout(page);
  return faults;
}
