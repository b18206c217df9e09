/*
 * Mounts the gallery on its own, connects browser back navigation to back presses, and takes the
 * section from the address's query, if present.
 */
import { Gallery } from '@app/views/gallery/Gallery';
import { backPress } from '@platform/back-press/BackPress';
import { connectBrowserBack } from '@platform/back-press/connectBrowserBack';
import { createRoot } from 'react-dom/client';

connectBrowserBack(backPress);

const section = new URLSearchParams(location.search).get('section') ?? undefined;
createRoot(document.getElementById('root')!).render(<Gallery section={section} />);
