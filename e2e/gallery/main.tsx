import { Gallery } from '@app/views/gallery/Gallery';
import { createRoot } from 'react-dom/client';

const section = new URLSearchParams(location.search).get('section') ?? undefined;
createRoot(document.getElementById('root')!).render(<Gallery section={section} />);
